import type { Translate } from '@/ui/language';

/** What an outcome is called on screen. The first two of a market have a name even where the venue gives none. */
export function getDisplayOutcomeLabel(
  label: string | null | undefined,
  outcomeIndex: number | null | undefined,
  t: Translate,
): string {
  const own = label?.trim();
  if (own) return own;
  if (outcomeIndex === 0) return t('prediction.common.yes', 'Yes');
  return outcomeIndex === 1 ? t('prediction.common.no', 'No') : '';
}
