import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Button } from '@/ui/controls/Button';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { useTranslation } from '@/ui/language';
import { EaseView } from '@/ui/motion/EaseView';
import { PRESET_ZOOM_IN } from '@/ui/motion/easePresets';
import { Text } from '@/ui/text/Text';
import { withAlpha } from '@/ui/theme/withAlpha';

const RING_SIZE = 72;

export function SetupSuccessView({ onDone }: { onDone: () => void }) {
  const { theme } = useUnistyles();
  const { t } = useTranslation();
  return (
    <View style={styles.success} testID="tradingSetup.success">
      <View style={styles.message}>
        <EaseView {...PRESET_ZOOM_IN}>
          <View style={styles.ring}>
            <NativeIcon name="checkmark" size={RING_SIZE / 2} color={theme.colors.up} />
          </View>
        </EaseView>
        <Text variant="h3" fontWeight="bold" align="center">
          {t('tradingSetup.success.title', "You're All Set")}
        </Text>
        <Text variant="body" color="secondary" align="center">
          {t('tradingSetup.success.text', 'Trading is ready. Start exploring markets.')}
        </Text>
      </View>
      <Button onPress={onDone} testID="tradingSetup.done">
        {t('tradingSetup.success.action', 'Start Trading')}
      </Button>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  success: { gap: theme.spacing.xxxl },
  message: { alignItems: 'center', gap: theme.spacing.sm },
  ring: {
    width: RING_SIZE,
    height: RING_SIZE,
    marginBottom: theme.spacing.sm,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: theme.radius.full,
    borderWidth: 3,
    borderColor: withAlpha(theme.colors.up, 0x44 / 0xff),
  },
}));
