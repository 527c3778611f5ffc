import { useSeasonXpForAction } from '@/features/rewards/xpHint/useSeasonXpForAction';
import { XpEarnHint } from '@/features/rewards/xpHint/XpEarnHint';
import { useTranslation } from '@/ui/language';

/** What the combo earns in the season, once its stake is known. */
export function ComboXpHint({ stake }: { stake: string }) {
  const { t } = useTranslation();
  const xp = useSeasonXpForAction('combo_execution', Number(stake));
  if (xp === null) return null;
  return (
    <XpEarnHint
      form="inline"
      xp={xp}
      text={t('combo.review.xpHint', '+{{xp}} XP when this combo executes', { xp })}
      style={{ alignSelf: 'center' }}
      testID="combo.xp-hint"
    />
  );
}
