import { useUnistyles } from 'react-native-unistyles';
import { GlassSurface } from '@/ui/controls/glass/GlassSurface';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { haptics } from '@/ui/haptics';
import { useTranslation } from '@/ui/language';
import { responsiveSize } from '@/ui/layout/responsiveSize';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import type { AppTheme } from '@/ui/theme/theme';
import { type HeaderStyles, headerStyleSheet } from './headerStyleSheet';

interface BackButtonProps {
  onPress?: () => void;
  color?: string;
  theme?: AppTheme;
  styles?: Pick<HeaderStyles, 'backButton' | 'backButtonContent'>;
}

const SLOP = 8;

export function BackButton({ onPress, color, theme, styles = headerStyleSheet }: BackButtonProps) {
  const { t } = useTranslation();
  const active = useUnistyles().theme;
  const { colors } = theme ?? active;
  return (
    <GlassSurface
      isInteractive
      intensity={54}
      tintColor={colors.glassSurface}
      fallbackColor={colors.glassSurfaceStrong}
      reduceTransparencyFallbackColor={colors.container}
      hitSlop={SLOP}
      style={styles.backButton}
    >
      <MotionPressable
        accessibilityRole="button"
        accessibilityLabel={t('common.back', 'Back')}
        hitSlop={SLOP}
        onPress={() => {
          haptics.tap();
          onPress?.();
        }}
        style={styles.backButtonContent}
        testID="header.back"
      >
        <NativeIcon
          family="MaterialCommunityIcons"
          name="chevron-left"
          size={responsiveSize(28)}
          color={color ?? colors.typography}
        />
      </MotionPressable>
    </GlassSurface>
  );
}
