import { getSignTone } from '@/core/markets/texts/priceTexts';
import { type AppTheme, isDarkTheme } from '@/ui/theme/theme';
import { withAlpha } from '@/ui/theme/withAlpha';

/**
 * Lime shows on a dark ground only. Not for stylesheets: in a browser they keep the shade of the mode in which they
 * were made.
 */
export const getWinColor = (theme: AppTheme): string =>
  isDarkTheme(theme) ? theme.colors.brandLime : theme.colors.up;

/** The ground behind a win. */
export const getWinTint = (theme: AppTheme): string =>
  withAlpha(theme.colors.brandLime, (isDarkTheme(theme) ? 0x1f : 0x33) / 0xff);

/** The ground behind what needs attention. */
export const getAmberTint = ({ colors }: AppTheme): string => colors.warningSoft;

/** A gain or a loss. What is written as $0.00 is neither. */
export function getSignedColor({ colors }: AppTheme, value?: number | null): string {
  const tone = getSignTone(value);
  return tone === 'neutral' ? colors.tertiaryText : colors[tone];
}
