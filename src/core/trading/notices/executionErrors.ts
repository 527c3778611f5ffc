/*
 * Explains a failed purchase in two independent ways: as a message, or as advice that pairs a
 * sentence with an action and its button label. The advice rests on a code that is taken from the
 * error or, for a real Error without one, derived from its English wording. The message path uses
 * the app's current translator, while the advice uses the one handed in and speaks English without
 * it. The toast is the same advice in another shape.
 */
import { messageOf } from '@/core/errorMessage';
import { explainRefusal } from '@/core/hyperliquid/errors';
import { isRecord } from '@/core/records';
import { inEnglish, type Translate, translate } from '@/core/translate';
import { NotReviewedError } from '@/core/wallet/signing/review';
import {
  PURCHASE_ACCOUNT_MESSAGE,
  PURCHASE_BUSY_MESSAGE,
  PURCHASE_EXPIRED_MESSAGE,
} from '../purchases/purchaseChecks';

/** What a person can do about a purchase that could not be prepared or executed. */
export interface PredictionExecutionRecovery {
  action: 'close' | 'fund' | 'edit' | 'refresh';
  /** For the button. */
  label: string;
  message: string;
}

export function getPredictionExecutionErrorCode(error: unknown): string | undefined {
  if (!isRecord(error)) return undefined;
  // The inner code wins: { code: 'OTHER', error: { code: 'PURCHASE_ACTIVE' } } gives
  // PURCHASE_ACTIVE. Anything but a string, such as the number 7, is ignored and the wording
  // decides.
  const code = (isRecord(error.error) ? error.error.code : undefined) ?? error.code;
  if (typeof code === 'string') return code;
  // The device's own checks carry no code.
  const message = error instanceof Error ? error.message.toLowerCase() : '';
  // Matches part of the lower-cased English text, so these errors must be thrown untranslated and
  // keep these words; otherwise the advice falls back to the general refresh.
  if (message.includes('purchase preparation expired')) return 'PURCHASE_PREPARATION_EXPIRED';
  if (message.includes('purchase account changed')) return 'PURCHASE_ACCOUNT_CHANGED';
  return undefined;
}

export function getPredictionExecutionErrorMessage(error: unknown): string {
  const said = isRecord(error) ? messageOf(error) : undefined;
  return said === undefined
    ? translate('purchase.error.unknown', 'Refresh current terms and try again.')
    : translated(said);
}

/** The code compares these, so they are thrown in English. */
function translated(message: string): string {
  // Compares the whole message, unlike the partial match for codes: a text with anything added
  // goes on to `explainRefusal`.
  switch (message) {
    case PURCHASE_BUSY_MESSAGE:
      return translate('purchase.error.busy', 'A purchase is processing or needs a fresh review.');
    case PURCHASE_EXPIRED_MESSAGE:
      return translate('purchase.error.expired', 'Purchase preparation expired. Review again.');
    case PURCHASE_ACCOUNT_MESSAGE:
      return translate('purchase.error.account', 'Purchase account changed or wallet locked. Review again.');
    default:
      return explainRefusal(message);
  }
}

/** `venue` is its name as the person sees it. */
export function getPredictionExecutionRecovery(
  error: unknown,
  venue: string,
  t: Translate = inEnglish,
): PredictionExecutionRecovery {
  // Takes action and label first and the sentence later, so that each case below names just its
  // way out and its words, and a button label can't drift from its action.
  const recovery =
    (action: PredictionExecutionRecovery['action'], label: string) =>
    (message: string): PredictionExecutionRecovery => ({ action, label, message });
  const close = recovery('close', t('trade.recovery.close', 'Close review'));
  const edit = recovery('edit', t('trade.modal.editAmount', 'Edit amount'));
  const refresh = recovery('refresh', t('trade.recovery.refresh', 'Refresh quote'));
  const fund = recovery('fund', t('trade.recovery.fund', 'Add {{venue}} funds', { venue }));
  // Comes before the codes, so this error keeps its own message whatever code it may carry.
  if (error instanceof NotReviewedError) return refresh(error.message);
  switch (getPredictionExecutionErrorCode(error)) {
    case 'PREDICTION_OUTCOME_MISMATCH':
      return close(
        t(
          'trade.recovery.mismatch',
          'The prepared outcome does not match your selection. Close and reopen the market.',
        ),
      );
    case 'PREDICTION_OUTCOME_TOKEN_REQUIRED':
      return close(t('trade.recovery.noToken', 'Update the app and select the outcome again before buying.'));
    // Costs of moving money lead to adding funds at the venue, which avoids the transfer; costs of
    // the purchase as a whole lead to editing the amount.
    case 'PREDICTION_FUNDING_IMPACT_TOO_HIGH':
      return fund(
        t(
          'trade.recovery.transferCosts',
          'Transfer costs exceed the limit. Add {{venue}} funds to avoid this transfer.',
          { venue },
        ),
      );
    case 'PREDICTION_SOURCE_CASH_INSUFFICIENT':
      return fund(
        t(
          'trade.recovery.tooLittleCash',
          'Not enough available cash. Add {{venue}} funds or lower the amount.',
          { venue },
        ),
      );
    case 'PREDICTION_ALL_IN_LOSS_TOO_HIGH':
      return edit(
        t(
          'trade.recovery.allCosts',
          'Funding and market costs exceed the limit. Edit the amount and review again, or close.',
        ),
      );
    case 'PREDICTION_LIQUIDITY_UNAVAILABLE':
      return edit(
        t(
          'trade.recovery.liquidity',
          'Not enough liquidity within your price limit. Lower the amount or try later.',
        ),
      );
    case 'PREDICTION_NOTIONAL_TOO_SMALL':
      return edit(
        t('trade.recovery.tooSmall', 'Below the market’s minimum. Edit the amount and review fresh terms.'),
      );
    // The label offers a new quote, but the sentence also mentions the amount, since either can
    // bring the price back within the limit.
    case 'PREDICTION_ORDER_IMPACT_TOO_HIGH':
    case 'PREDICTION_PRICE_BOUND_INVALID':
    case 'PREDICTION_PRICE_BOUND_REQUIRED':
      return refresh(
        t(
          'trade.recovery.prices',
          'Prices do not fit the reviewed limit. Refresh the quote or edit the amount.',
        ),
      );
    // The second code can also come from the wording of a local Error, which is how an expired
    // preparation without a code arrives here.
    case 'PREDICTION_QUOTE_EXPIRED':
    case 'PURCHASE_PREPARATION_EXPIRED':
      return refresh(
        t('trade.recovery.expired', 'Terms expired. Refresh and review the latest price and costs.'),
      );
    case 'PURCHASE_ACCOUNT_CHANGED':
    case 'PURCHASE_CASH_CHANGED':
    case 'PREDICTION_CASH_UNAVAILABLE':
    case 'PREDICTION_SOURCE_CASH_UNAVAILABLE':
      return refresh(
        t(
          'trade.recovery.cashChanged',
          'Account or cash information changed or is unavailable. Refresh to check again.',
        ),
      );
    case 'PREDICTION_MARKET_UNAVAILABLE':
    case 'PREDICTION_FEES_UNAVAILABLE':
      return refresh(
        t(
          'trade.recovery.noTerms',
          'Complete market terms and costs are unavailable. Refresh, or close and try later.',
        ),
      );
    // Offers no refresh: the earlier purchase may still go through, and a new attempt could buy
    // twice.
    case 'PURCHASE_ACTIVE':
    case 'PURCHASE_ID_REUSED':
      return close(
        t(
          'trade.recovery.active',
          'An earlier purchase may be processing. Close and check its status before buying again.',
        ),
      );
    // Takes both a missing code and one that is not listed, so there is advice for whatever was
    // thrown.
    default:
      return refresh(
        t('trade.recovery.unknown', 'Current terms unavailable. Refresh, or close and try later.'),
      );
  }
}

/**
 * The button label serves as the title, for example "Refresh quote". Leaving out `t` passes
 * undefined on, which lets the English default apply.
 */
export function getPredictionExecutionFailureToast(error: unknown, venue: string, t?: Translate) {
  const { label, message } = getPredictionExecutionRecovery(error, venue, t);
  return { title: label, detail: message };
}
