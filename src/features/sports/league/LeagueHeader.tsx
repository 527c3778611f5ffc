import { View } from 'react-native';
import Animated, { type SharedValue, useAnimatedStyle } from 'react-native-reanimated';
import { useGuestGuard } from '@/core/sdk/account/useGuestGuard';
import { openPredictionDeposit } from '@/features/deposit/entry/fundingRoutes';
import { SmoothScreenHeader } from '@/frame/headers/smooth/SmoothScreenHeader';
import { DOUBLE_TAP_MS, runGuarded } from '@/frame/navigationGuard';
import { useTranslation } from '@/ui/language';
import { Text } from '@/ui/text/Text';
import { SportsBackButton } from '../SportsBackButton';

/** The way back, and the way to more cash. The league's name comes as the page's own one scrolls away. */
export function LeagueHeader({
  name,
  scrollProgress,
}: {
  name?: string;
  scrollProgress: SharedValue<number>;
}) {
  const { t } = useTranslation();
  const addCash = t('sports.league.addCash', 'Add cash');
  const { guardAction } = useGuestGuard({ actionContext: addCash });
  const arriving = useAnimatedStyle(() => ({ opacity: scrollProgress.get() }));
  return (
    <SmoothScreenHeader
      mode="detail"
      title={
        // It repeats the name below, which is the one that is read out.
        <View aria-hidden>
          <Animated.View style={arriving}>
            <Text variant="bodySmall" fontWeight="bold" numberOfLines={1}>
              {name}
            </Text>
          </Animated.View>
        </View>
      }
      leftSlot={<SportsBackButton testID="sports.league.back" />}
      actions={[
        {
          id: 'deposit',
          icon: 'wallet-outline',
          sf: 'wallet.pass',
          accessibilityLabel: addCash,
          onPress: guardAction(() => runGuarded(DOUBLE_TAP_MS, openPredictionDeposit)),
          testID: 'sports.league.deposit',
        },
      ]}
    />
  );
}
