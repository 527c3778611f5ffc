import type { ViewStyle } from 'react-native';
import { responsiveSize } from '@/ui/layout/responsiveSize';
import type { AppTheme } from '@/ui/theme/theme';

export type InputVariant = 'default' | 'soft' | 'outlined' | 'filled' | 'underline' | 'custom';
export type InputSize = 'small' | 'medium' | 'large';

interface InputLook {
  variant: InputVariant;
  size: InputSize;
  isFocused: boolean;
  isFaulty: boolean;
  isSuccess: boolean;
}

const measures = {
  small: { height: 48, padding: 12 },
  medium: { height: 48, padding: 16 },
  large: { height: 56, padding: 20 },
};

/** The box around a field's text: its ground, border and inner space. */
export function inputBox(look: InputLook, theme: AppTheme): ViewStyle {
  const { variant, size } = look;
  const padding = responsiveSize(measures[size].padding);
  return {
    minHeight: variant === 'soft' ? softHeight(size, theme) : measures[size].height,
    paddingLeft: padding,
    paddingRight: padding,
    backgroundColor: variant === 'underline' ? 'transparent' : theme.semanticColors.surface.interactive,
    ...edges(look, theme),
  };
}

function edges({ variant, ...look }: InputLook, theme: AppTheme): ViewStyle {
  const borderColor = edgeColor(look, theme);
  const borderWidth = look.isFocused ? 2 : 1;
  const borderRadius = theme.layout.fieldRadius;
  const top = responsiveSize(16);
  switch (variant) {
    case 'soft':
      return { borderRadius };
    case 'outlined':
      return { borderRadius, borderWidth, borderColor };
    case 'filled':
      return {
        borderTopLeftRadius: top,
        borderTopRightRadius: top,
        borderBottomWidth: borderWidth,
        borderBottomColor: borderColor,
      };
    case 'underline':
      return { borderBottomWidth: borderWidth, borderBottomColor: borderColor };
    case 'custom':
      return { borderRadius, borderWidth: 1, borderColor, paddingVertical: responsiveSize(12) };
    default:
      return { borderRadius, borderWidth: 1, borderColor };
  }
}

function edgeColor(
  { isFaulty, isSuccess, isFocused }: Omit<InputLook, 'variant'>,
  { colors, semanticColors }: AppTheme,
): string {
  if (isFaulty) return colors.error;
  if (isSuccess) return colors.success;
  return isFocused ? colors.primary : semanticColors.separator.strong;
}

function softHeight(size: InputSize, { layout, spacing }: AppTheme): number {
  return size === 'large' ? layout.primaryActionHeight + spacing.sm : layout.controlMinHeight;
}
