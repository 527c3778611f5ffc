import { useGuestGuard } from '@/core/sdk/account/useGuestGuard';
import type { HubGame } from '@/core/sports/hubGame';
import { getMoneyline } from '@/core/sports/moneyline';
import { DOUBLE_TAP_MS, runGuarded } from '@/frame/navigationGuard';
import { useTranslation } from '@/ui/language';
import { openSportsBetSlipInputAction } from '../markets/openSportsBetSlip';
import { getMoneylineOutcome, type MoneylineSide } from '../markets/quickBet';

/** Gives what a press on a result of a game card does: it opens the bet slip for the token that stands for it. */
export function useQuickBet() {
  const { t } = useTranslation();
  const { guardAction } = useGuestGuard({ actionContext: t('trade.signInToBuy', 'Trade predictions') });
  return guardAction((game: HubGame, side: MoneylineSide): void => {
    const outcome = getMoneylineOutcome(game, side);
    const market = getMoneyline(game).find(({ conditionId }) => conditionId === outcome?.conditionId);
    if (!outcome || !market) return;
    runGuarded(DOUBLE_TAP_MS, () =>
      openSportsBetSlipInputAction({ game, market, initialSide: outcome.side }),
    );
  });
}
