import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { useGlobalTabBarChromeHidden } from '@/frame/tabs/tabBarMotion';
import { GlassSurface } from '@/ui/controls/glass/GlassSurface';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { touchThrough } from '@/ui/gestures/touchThrough';
import { useTranslation } from '@/ui/language';
import { responsiveSize } from '@/ui/layout/responsiveSize';
import { useAppSafeAreaInsets } from '@/ui/layout/safeArea';
import { EaseView } from '@/ui/motion/EaseView';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';

export interface FeedContext {
  eyebrow: string;
  label: string;
}

/**
 * Says what a feed shows once its header is out of sight, and leads back to it. A feed that runs under the screen's own
 * header gets it only while that has made room.
 */
export function CompactContextBar({
  context: { eyebrow, label },
  isDue,
  isUnderHeader,
  onPress,
}: {
  context: FeedContext;
  isDue: boolean;
  isUnderHeader: boolean;
  onPress: () => void;
}) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  const { top } = useAppSafeAreaInsets();
  const hasRoom = useGlobalTabBarChromeHidden(isDue && isUnderHeader);
  if (!isDue || (isUnderHeader && !hasRoom)) return null;
  return (
    <View style={[styles.place, { top: responsiveSize(8) + (isUnderHeader ? top : 0) }]}>
      <EaseView initialAnimate={{ opacity: 0, translateY: -8 }} animate={{ opacity: 1, translateY: 0 }}>
        <GlassSurface
          intensity={54}
          tintColor={colors.glassSurface}
          fallbackColor={colors.glassSurfaceStrong}
          reduceTransparencyFallbackColor={colors.container}
          style={styles.bar}
        >
          <MotionPressable
            feedback="row"
            accessibilityRole="button"
            accessibilityLabel={`${eyebrow}, ${label}. ${t('prediction.discovery.feed.toTop', 'Back to the top')}`}
            onPress={onPress}
            style={styles.row}
            testID="prediction.marketFeed.context"
          >
            <Text variant="caption" color="secondary" fontWeight="semiBold" numberOfLines={1}>
              {eyebrow}
            </Text>
            <Text variant="bodySmall" fontWeight="bold" numberOfLines={1} style={styles.label}>
              {label}
            </Text>
            <NativeIcon name="arrow-up" sf="arrow.up" size={16} color={colors.secondaryText} />
          </MotionPressable>
        </GlassSurface>
      </EaseView>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  place: { position: 'absolute', left: responsiveSize(16), right: responsiveSize(16), ...touchThrough },
  bar: {
    overflow: 'hidden',
    borderRadius: responsiveSize(24),
    borderCurve: 'continuous',
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: theme.colors.glassBorder,
    pointerEvents: 'auto',
  },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: theme.spacing.sm,
    minHeight: responsiveSize(48),
    paddingHorizontal: theme.spacing.lg,
  },
  label: { flex: 1 },
}));
