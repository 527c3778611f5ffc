import { useUnistyles } from 'react-native-unistyles';
import type { ComboTone } from '@/frame/docks/globalDock';
import { isDarkTheme } from '@/ui/theme/theme';

/** The colour of a combo's icons and of its next step. */
export function useComboColor(tone: ComboTone): string {
  const { theme } = useUnistyles();
  const { status, text, accent } = theme.semanticColors;
  if (tone === 'warning') return status.warning;
  if (tone === 'tertiary') return text.tertiary;
  // Lime can't be read on white.
  return isDarkTheme(theme) ? theme.colors.brandLime : accent.action;
}
