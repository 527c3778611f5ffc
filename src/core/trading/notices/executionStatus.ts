/*
 * Builds the title and detail for each stage and outcome of a trade, from preparation to a final
 * or unconfirmed result. The whole table is made anew on each call in the language of the
 * translator passed in, so a caller that keeps the result keeps that language too. Without a
 * translator the texts are English.
 */
import { inEnglish, type Translate } from '@/core/translate';

/** The words in which every trade's outcome is told, unless a caller knows better ones. */
export const describePredictionExecution = (t: Translate = inEnglish) => ({
  preparing: {
    title: t('trade.status.preparing', 'Preparing order'),
    detail: t('trade.status.preparingDetail', 'Checking the terms before authorization.'),
  },
  authorization: {
    title: t('trade.status.authorization', 'Authorization required'),
    detail: t('trade.status.authorizationDetail', 'Review and authorize to continue.'),
  },
  submitted: {
    title: t('trade.status.submitted', 'Order submitted'),
    detail: t('trade.status.submittedDetail', 'Waiting for fill confirmation.'),
  },
  matched: {
    title: t('purchase.matched', 'Order matched'),
    detail: t('trade.status.matchedDetail', 'Waiting for trade confirmation.'),
  },
  confirming: {
    title: t('trade.status.confirming', 'Confirming trade'),
    detail: t('trade.status.confirmingDetail', 'Waiting for final confirmation.'),
  },
  checking: {
    title: t('prediction.redemption.checking', 'Checking your position'),
    detail: t('trade.status.checkingDetail', 'The order is saved. Its result is still being checked.'),
  },
  partial: {
    title: t('trade.status.partial', 'Partially filled'),
    detail: t(
      'trade.status.partialDetail',
      'Only part of the order filled. Check Orders for the remaining amount.',
    ),
  },
  filled: {
    title: t('trade.status.filled', 'Order filled'),
    detail: t('trade.status.filledDetail', 'The fill is confirmed.'),
  },
  failed: {
    title: t('sheets.predictionBuy.errors.orderFailed', 'Order failed'),
    detail: t('trade.status.failedDetail', 'The venue did not complete this order.'),
  },
  cancelled: {
    title: t('trade.status.cancelled', 'Order cancelled'),
    detail: t('trade.status.cancelledDetail', 'Any earlier fills remain in your positions.'),
  },
  unfilled: {
    title: t('trade.status.unfilled', 'Order unfilled'),
    detail: t('trade.status.unfilledDetail', 'No shares were filled.'),
  },
  unknown: {
    title: t('trade.status.unknown', 'Order status unconfirmed'),
    detail: t('trade.status.unknownDetail', 'Check Orders before placing another order.'),
  },
});

/**
 * Derived from the keys of the table, so the statuses and their words can't get out of step: a new
 * entry above extends this type, and removing or renaming one makes the compiler point at code
 * that still uses the old name. The values of the table play no part in it.
 */
export type PredictionExecutionStatus = keyof ReturnType<typeof describePredictionExecution>;
