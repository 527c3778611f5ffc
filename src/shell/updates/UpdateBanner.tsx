import { type StyleProp, View, type ViewStyle } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { ProgressBar } from '@/ui/display/ProgressBar';
import { useTranslation } from '@/ui/language';
import { responsiveSize } from '@/ui/layout/responsiveSize';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';
import { withAlpha } from '@/ui/theme/withAlpha';

interface UpdateBannerProps {
  isDownloading: boolean;
  /** From 0 to 1. */
  downloadProgress: number;
  isUpdateReady: boolean;
  onRestart: () => void;
  /** Adds a close button: the banner floats over things that people may need first. */
  onDismiss?: () => void;
  /** In place of floating above the lower edge. */
  containerStyle?: StyleProp<ViewStyle>;
}

/** Shows an update coming in, and then offers to restart into it. */
export function UpdateBanner({
  isDownloading,
  downloadProgress,
  isUpdateReady,
  onRestart,
  onDismiss,
  containerStyle,
}: UpdateBannerProps) {
  const { t } = useTranslation();
  const { colors, sizes } = useUnistyles().theme;
  if (!isDownloading && !isUpdateReady) return null;
  const styles = updateBannerStyles;
  const color = isUpdateReady ? colors.primaryContent : colors.typography;
  const title = isUpdateReady
    ? t('update.ready', 'Update ready')
    : t('update.downloading', 'Downloading update…');
  return (
    <View style={containerStyle ?? styles.container} testID="app.update.banner">
      <View style={[styles.card, isUpdateReady && styles.readyCard]}>
        <NativeIcon
          name={isUpdateReady ? 'sparkles' : 'cloud-download-outline'}
          size={sizes.iconMd}
          color={color}
        />
        <View style={styles.texts}>
          <Text variant="bodySmall" fontWeight="semiBold" aria-live="polite" style={{ color }}>
            {title}
          </Text>
          {!isUpdateReady && (
            <ProgressBar progress={downloadProgress} accessibilityLabel={title} style={styles.progress} />
          )}
        </View>
        {isUpdateReady && (
          <MotionPressable accessibilityRole="button" onPress={onRestart} testID="app.update.restart">
            <View style={styles.action}>
              <Text variant="bodySmall" fontWeight="semiBold" style={styles.actionLabel}>
                {t('update.restart', 'Restart')}
              </Text>
            </View>
          </MotionPressable>
        )}
        {onDismiss && (
          <MotionPressable
            accessibilityRole="button"
            accessibilityLabel={t('update.later', 'Later')}
            onPress={onDismiss}
            testID="app.update.later"
          >
            <View style={styles.close}>
              <NativeIcon name="close" size={sizes.iconMd} color={color} />
            </View>
          </MotionPressable>
        )}
      </View>
    </View>
  );
}

const glow = (color: string, opacity: number, blur: number) =>
  `0 ${responsiveSize(10)}px ${responsiveSize(blur)}px ${withAlpha(color, opacity)}`;

export const updateBannerStyles = StyleSheet.create((theme) => ({
  container: {
    position: 'absolute',
    bottom: responsiveSize(100),
    left: responsiveSize(16),
    right: responsiveSize(16),
    zIndex: 9998,
  },
  card: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: theme.spacing.sm,
    minHeight: theme.layout.rowMinHeight,
    padding: theme.spacing.sm,
    paddingLeft: theme.spacing.lg,
    borderRadius: responsiveSize(22),
    borderWidth: 1,
    borderColor: theme.colors.glassBorder,
    backgroundColor: theme.colors.glassSurfaceStrong,
    boxShadow: glow(theme.colors.primary, 0.16, 24),
  },
  readyCard: {
    borderColor: withAlpha(theme.colors.primary, 0x66 / 255),
    backgroundColor: theme.colors.primary,
    boxShadow: glow(theme.colors.primary, 0.28, 28),
  },
  texts: { flex: 1, gap: responsiveSize(6), paddingHorizontal: theme.spacing.xs },
  progress: { height: 4 },
  action: {
    minHeight: 44,
    justifyContent: 'center',
    paddingHorizontal: theme.spacing.lg,
    borderRadius: theme.radius.full,
    backgroundColor: theme.colors.primaryContent,
  },
  actionLabel: { color: theme.colors.primary },
  close: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center' },
}));
