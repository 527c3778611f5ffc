import { decimalAmountToRaw } from '@/core/chains/decimalAmounts';
import { delay } from '@/core/chains/delay';
import type { WorkOwner } from '@/core/session/owner';
import { ROUNDING } from '@/core/wallet/signing/costRoom';
import { t } from '@/ui/language';
import { hasLeftComboQuote } from '../markets/comboQuote';
import { type ComboExecution, QUOTING_STATUSES, SIGNABLE_STATUSES } from './comboExecution';
import { getComboExecution } from './comboRfq';
import { keepExecution } from './useComboExecution';

/** When a quote is read that has been asked for. One that takes longer is shown once it comes. */
const READ_AFTER_MS = [300, 500, 700, 1000, 1500, 2000, 2000];

/**
 * Quotes run out quicker than people decide. What they have agreed to then holds for the next quote: gives that one, on the
 * agreed terms, if it pays at least that. Otherwise nothing, and the person looks at it first, as they do when it pays far
 * more: a pick may be losing. `tellChange` hears why they are asked again. `agreed` is in dollars.
 */
export async function takeNextQuote(
  asked: ComboExecution,
  agreed: string,
  linkedAccountId: string | null,
  owner: WorkOwner,
  tellChange: (message: string) => void,
): Promise<ComboExecution | undefined> {
  let latest = asked;
  for (const wait of READ_AFTER_MS) {
    if (!QUOTING_STATUSES.has(latest.status)) break;
    await owner.settle(delay(wait));
    try {
      latest = await owner.settle(getComboExecution(asked.executionId, linkedAccountId));
    } catch {
      // Whoever follows the quote reads it, too.
      owner.assertCurrent();
      return undefined;
    }
    await keepExecution(latest, linkedAccountId);
    owner.assertCurrent();
  }
  const { status, quote, payoutUsd } = latest;
  if (!SIGNABLE_STATUSES.has(status) || !quote || !payoutUsd) return undefined;
  const toMillionths = (dollars: string) => BigInt(decimalAmountToRaw(dollars, 6));
  const paysAsMuch = toMillionths(payoutUsd) + ROUNDING >= toMillionths(agreed);
  const isAsAgreed = paysAsMuch && !hasLeftComboQuote(Number(agreed), Number(payoutUsd));
  if (isAsAgreed) return { ...latest, payoutUsd: agreed };
  tellChange(t('combo.quote.moved', 'The price has moved. Look at the new quote before you sign it.'));
  return undefined;
}
