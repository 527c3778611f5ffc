import { Modal, Pressable, View } from 'react-native';
import Animated, { FadeIn, FadeInDown } from 'react-native-reanimated';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Button } from '@/ui/controls/Button';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { useTranslation } from '@/ui/language';
import { useAppDimensions } from '@/ui/layout/appDimensions';
import { responsiveSize } from '@/ui/layout/responsiveSize';
import { MOTION_DURATION } from '@/ui/motion/motionTokens';
import { useReducedMotionPreference } from '@/ui/motion/reducedMotion';
import { Text } from '@/ui/text/Text';
import { withAlpha } from '@/ui/theme/withAlpha';

interface UnsupportedRegionModalProps {
  visible: boolean;
  /** A country code. */
  region?: string;
  onClose: () => void;
  /** Without it there is nothing more to read. */
  onLearnMore?: () => void;
}

/** Says that nobody sells crypto where the person lives. */
export function UnsupportedRegionModal({ visible, ...notice }: UnsupportedRegionModalProps) {
  return visible ? <RegionNotice {...notice} /> : null;
}

const MAX_WIDTH = 400;

function RegionNotice({ region, onClose, onLearnMore }: Omit<UnsupportedRegionModalProps, 'visible'>) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  const { width } = useAppDimensions();
  const isStill = useReducedMotionPreference();
  const message = region
    ? t(
        'trading.buy.unsupportedRegion.messageWithRegion',
        'Paying by card or bank isn’t offered in your region ({{region}}) yet.',
        { region },
      )
    : t('trading.buy.unsupportedRegion.message', 'Paying by card or bank isn’t offered where you are yet.');
  const expansion = t('trading.buy.unsupportedRegion.expansion', 'More countries are on the way.');
  return (
    <Modal
      transparent
      statusBarTranslucent
      navigationBarTranslucent
      animationType="none"
      onRequestClose={onClose}
    >
      <View style={styles.room}>
        <Animated.View entering={isStill ? undefined : FadeIn} style={styles.backdrop}>
          <Pressable
            aria-hidden
            accessible={false}
            tabIndex={-1}
            onPress={onClose}
            style={styles.backdropTarget}
            testID="unsupported-region.backdrop"
          />
        </Animated.View>
        <Animated.View
          accessibilityViewIsModal
          entering={isStill ? undefined : FadeInDown.duration(MOTION_DURATION.standard)}
          style={[styles.card, { width: Math.min(0.9 * width, MAX_WIDTH) }]}
          testID="unsupported-region"
        >
          <NativeIcon name="location" size={responsiveSize(40)} color={colors.error} />
          <Text variant="h2" fontWeight="bold" align="center" accessibilityRole="header">
            {t('trading.buy.unsupportedRegion.title', 'Not available in your region')}
          </Text>
          <Text variant="bodySmall" color="secondary" align="center">
            {`${message}\n\n${expansion}`}
          </Text>
          <View style={styles.info}>
            <Text variant="caption" color="secondary">
              {t(
                'trading.buy.unsupportedRegion.info',
                'You can still deposit crypto from another wallet or an exchange.',
              )}
            </Text>
          </View>
          <View style={styles.buttons}>
            {onLearnMore && (
              <Button
                variant="secondary"
                onPress={() => {
                  onLearnMore();
                  onClose();
                }}
                style={styles.button}
                testID="unsupported-region.learn-more"
              >
                {t('trading.buy.unsupportedRegion.learnMore', 'Learn more')}
              </Button>
            )}
            <Button onPress={onClose} style={styles.button} testID="unsupported-region.close">
              {t('trading.buy.unsupportedRegion.close', 'Got it')}
            </Button>
          </View>
        </Animated.View>
      </View>
    </Modal>
  );
}

const styles = StyleSheet.create((theme) => ({
  room: { flex: 1, alignItems: 'center', justifyContent: 'center' },
  backdrop: {
    position: 'absolute',
    top: 0,
    right: 0,
    bottom: 0,
    left: 0,
    backgroundColor: withAlpha(theme.colors.black, 0.5),
  },
  backdropTarget: { flex: 1 },
  card: {
    alignItems: 'center',
    gap: theme.spacing.md,
    padding: theme.spacing.xxl,
    borderRadius: theme.radius.xxl,
    backgroundColor: theme.colors.container,
  },
  info: {
    alignSelf: 'stretch',
    padding: theme.spacing.md,
    borderRadius: theme.radius.md,
    backgroundColor: theme.semanticColors.surface.interactive,
  },
  buttons: {
    alignSelf: 'stretch',
    flexDirection: 'row',
    gap: theme.spacing.sm,
    paddingTop: theme.spacing.sm,
  },
  button: { flex: 1 },
}));
