import * as v from 'valibot';
import { FilledText } from '@/core/schemas';
import { platformDepositConfig } from '@/features/deposit/entry/depositDestinations';
import { showErrorToast, showSuccessToast } from '@/ui/feedback/showToast';
import { t } from '@/ui/language';
import { keepUntoldMoves } from '../untoldMoves';

/** What a balance may be short of: one unit of it. */
export const DUST = 1e-8;

/** Within the exchange, to where its prediction markets take dollars from. */
export const exchangeMoves = keepUntoldMoves({
  name: 'move within the exchange',
  key: 'hyperliquid/move',
  schema: v.object({ address: FilledText, amount: FilledText }),
  async hasMoved({ address, amount }) {
    const { getHyperliquidCashState } = await import('@/core/hyperliquid/cash/cashReads');
    const { isUnified, spotUsdc, safePredictionUsdc } = await getHyperliquidCashState(address);
    const wanted = Number(amount) - DUST;
    if (isUnified || spotUsdc >= wanted) return true;
    // What is not on the account any more may have moved, and then been used.
    return safePredictionUsdc >= wanted ? false : undefined;
  },
  tell(hasMoved) {
    const venue = platformDepositConfig.hyperliquid.platformLabel;
    if (hasMoved) showSuccessToast(t('venueDeposit.done', 'Added to {{venue}}', { venue }));
    else {
      const description = t('venueDeposit.failed', 'The deposit failed.');
      showErrorToast(t('relay.notSent', 'Nothing was sent'), { description });
    }
  },
});
