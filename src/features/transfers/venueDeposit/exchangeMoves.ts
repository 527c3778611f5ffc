import * as v from 'valibot';
import { formatTokenAmount } from '@/core/assets/formatters/values';
import { FilledText } from '@/core/schemas';
import { chainNames, platformDepositConfig } from '@/features/deposit/entry/depositDestinations';
import { showErrorToast, showSuccessToast } from '@/ui/feedback/showToast';
import { t } from '@/ui/language';
import { keepUntoldMoves } from '../untoldMoves';

/** What a balance may be short of: one unit of it. */
export const BALANCE_DUST = 1e-8;

const ExchangeMove = v.object({ address: FilledText, amount: FilledText });
export type ExchangeMove = v.InferOutput<typeof ExchangeMove>;

/** Within the exchange, to where its prediction markets take dollars from. */
export const exchangeMoves = keepUntoldMoves({
  name: 'move within the exchange',
  key: 'hyperliquid/move',
  schema: ExchangeMove,
  async hasMoved({ address, amount }) {
    const { getHyperliquidCashState } = await import('@/core/hyperliquid/cash/cashReads');
    const { isUnified, spotUsdc, safePredictionUsdc } = await getHyperliquidCashState(address);
    const wanted = Number(amount) - BALANCE_DUST;
    if (isUnified || spotUsdc >= wanted) return true;
    // What is not on the account any more may have moved, and then been used.
    return safePredictionUsdc >= wanted ? false : undefined;
  },
  tell(hasMoved) {
    if (hasMoved) return showSuccessToast(describeExchangeSuccess());
    const { title, description } = describeExchangeFailure();
    showErrorToast(title, { description });
  },
});

const venueName = () => platformDepositConfig.hyperliquid.platformLabel;

/** "25.00 USDC", "Hyperliquid → Hyperliquid HIP-4". */
export const nameExchangeMove = ({ amount }: ExchangeMove) => ({
  amount: `${formatTokenAmount(Number(amount))} USDC`,
  route: t('relay.status.route', '{{from}} → {{to}}', { from: chainNames.hyperliquid, to: venueName() }),
});

export const describeExchangeSuccess = () =>
  t('venueDeposit.done', 'Added to {{venue}}', { venue: venueName() });

export const describeExchangeFailure = () => ({
  title: t('relay.notSent', 'Nothing was sent'),
  description: t('venueDeposit.failed', 'The deposit failed.'),
});
