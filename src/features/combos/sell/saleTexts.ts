/*
 * Turns the phase of the running step and the status of the pending sale into the label of the
 * button and the line under the amount. Both functions go down an ordered list of tests where the
 * first match wins, so moving a line can change the words. An undefined status stands for a sale
 * without a quote.
 */
import { formatSpendableUsd } from '@/core/figures';
import type { Translate } from '@/ui/language';
import { QUOTING_STATUSES, SIGNABLE_STATUSES } from '../execution/comboExecution';
import { comboCtaCopy } from '../review/comboTexts';
import { isBeingSigned, sayQuoteLapsed } from '../review/reviewRules';
import type { ComboSaleProgress } from './useComboSale';

/** The words of the sheet that sells a combo. */

/** What the next press does, or what is happening. */
export function getSaleAction(
  { phase, status, proceeds }: Pick<ComboSaleProgress, 'phase' | 'status' | 'proceeds'>,
  t: Translate,
): string {
  // A running step goes before any status: while a signable quote is being signed, the button
  // names that step and not the sum.
  if (phase !== 'idle') return comboCtaCopy(phase).label;
  if (status === undefined) return t('combo.sell.getQuote', 'Get a quote');
  if (status === 'quote_expired') return t('combo.sell.renew', 'Get a fresh quote');
  // Without a known sum a signable status falls through to the general label, so the button never
  // offers a sale for an unnamed amount.
  if (SIGNABLE_STATUSES.has(status) && proceeds !== undefined) {
    return t('combo.sell.confirm', 'Sell for {{amount}}', { amount: formatSpendableUsd(Number(proceeds)) });
  }
  return comboCtaCopy(null, status).label;
}

/** The line under the amount, while no quote runs. */
export function getSaleStatus(phase: string, status: string | undefined, t: Translate): string {
  if (status === undefined) {
    return phase === 'idle'
      ? t('combo.sell.estimate', 'You see what you receive before you sell.')
      : t('combo.sell.asking', 'Asking what it fetches now…');
  }
  if (QUOTING_STATUSES.has(status)) return t('combo.sell.asking', 'Asking what it fetches now…');
  // While the signature is being worked on, a signable status passes this test and ends at the
  // last line, as being sold.
  if (SIGNABLE_STATUSES.has(status) && !isBeingSigned(phase)) return sayQuoteLapsed();
  if (status === 'quote_expired') return t('combo.sell.expired', 'The quote has run out. Get a fresh one.');
  if (status === 'acceptance_unknown') {
    return t('combo.sell.unknown', 'Checking whether your combo was sold. Nothing is sold twice.');
  }
  if (status === 'confirmed') return t('combo.sell.sold', 'Combo sold');
  return t('combo.sell.selling', 'Your combo is being sold.');
}
