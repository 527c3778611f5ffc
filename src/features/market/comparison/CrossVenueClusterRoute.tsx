import { type Href, useLocalSearchParams } from 'expo-router';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { goBack } from '@/frame/goBack';
import { SmoothScreenHeader } from '@/frame/headers/smooth/SmoothScreenHeader';
import { firstParam, type RouteParam } from '@/frame/routeParams';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { useTranslation } from '@/ui/language';
import { responsiveSize } from '@/ui/layout/responsiveSize';
import { ScreenWrapper } from '@/ui/layout/ScreenWrapper';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { PREDICTION_SECTION_DEFAULT_ROUTE } from '../routes/predictionSections';
import { CrossVenueClusterScreen } from './CrossVenueClusterScreen';

/** Compares an event that both Polymarket and Hyperliquid list. */
export function CrossVenueClusterRoute() {
  const { t } = useTranslation();
  const { clusterId } = useLocalSearchParams<{ clusterId?: RouteParam }>();
  return (
    <ScreenWrapper>
      <SmoothScreenHeader
        mode="detail"
        surface="transparent"
        title={t('prediction.crossVenue.title', 'Compare venues')}
        leftSlot={<CrossVenueBackButton />}
      />
      <CrossVenueClusterScreen clusterId={firstParam(clusterId)} />
    </ScreenWrapper>
  );
}

function CrossVenueBackButton() {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  return (
    <MotionPressable
      accessibilityRole="button"
      accessibilityLabel={t('prediction.crossVenue.back', 'Go back')}
      hitSlop={6}
      onPress={() => goBack(PREDICTION_SECTION_DEFAULT_ROUTE as Href)}
      style={styles.back}
      testID="cross-venue.back"
    >
      <NativeIcon name="chevron-back" size={responsiveSize(27)} color={colors.typography} />
    </MotionPressable>
  );
}

const styles = StyleSheet.create((theme) => ({
  back: {
    width: responsiveSize(42),
    height: responsiveSize(42),
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: theme.radius.full,
    borderWidth: 1,
    borderColor: theme.colors.glassBorder,
    backgroundColor: theme.semanticColors.surface.raised,
  },
}));
