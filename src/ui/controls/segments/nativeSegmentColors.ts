import { getTextColor, type TextColor } from '@/ui/text/typography';
import type { AppTheme } from '@/ui/theme/theme';
import { withAlpha } from '@/ui/theme/withAlpha';

export interface NativeSegmentColoring {
  /** The first fills the selected segment. */
  activeColors?: readonly string[];
  activeTextColor?: TextColor;
  /** Wins over `activeTextColor`. */
  activeContentColorOverride?: string;
  inactiveTextColor?: TextColor;
  activeBorderColor?: string;
  inactiveBorderColor?: string;
  inactiveBackgroundColor?: string;
}

/** The colours of the platform's segmented row, by the platform's names for them. */
export function nativeSegmentColors(
  theme: AppTheme,
  {
    activeColors,
    activeTextColor = 'primary',
    activeContentColorOverride,
    inactiveTextColor = 'secondary',
    activeBorderColor,
    inactiveBorderColor = theme.colors.border,
    inactiveBackgroundColor = theme.colors.surface2,
  }: NativeSegmentColoring,
) {
  const activeContainerColor = activeColors?.[0] ?? theme.colors.surface1;
  const disabledContentColor = withAlpha(theme.colors.secondaryText, 0x80 / 255);
  return {
    activeContainerColor,
    activeContentColor: activeContentColorOverride ?? getTextColor(activeTextColor, theme),
    activeBorderColor: activeBorderColor ?? inactiveBorderColor,
    inactiveContainerColor: inactiveBackgroundColor,
    inactiveContentColor: getTextColor(inactiveTextColor, theme),
    inactiveBorderColor,
    disabledActiveContainerColor: activeContainerColor,
    disabledInactiveContainerColor: inactiveBackgroundColor,
    disabledActiveContentColor: disabledContentColor,
    disabledInactiveContentColor: disabledContentColor,
    disabledActiveBorderColor: inactiveBorderColor,
    disabledInactiveBorderColor: inactiveBorderColor,
  };
}
