import type { Translate } from '@/core/translate';

const WORDS = new Map<string, (t: Translate) => string>([
  ['Bought', (t) => t('trader.trades.bought', 'Bought')],
  ['Sold', (t) => t('trader.trades.sold', 'Sold')],
  ['Traded', (t) => t('history.action.traded', 'Traded')],
  ['Merged', (t) => t('history.action.merged', 'Merged')],
  ['Split', (t) => t('history.action.split', 'Split')],
  ['Updated', (t) => t('history.action.updated', 'Updated')],
  ['Redeemed', (t) => t('history.action.redeemed', 'Redeemed')],
  ['Payout received', (t) => t('history.action.payout', 'Payout received')],
  ['Reward received', (t) => t('history.action.reward', 'Reward received')],
  ['Rebate received', (t) => t('history.action.rebate', 'Rebate received')],
  ['Lost', (t) => t('positions.call.lost', 'Lost')],
  ['Closed', (t) => t('history.action.closed', 'Closed')],
  ['Order', (t) => t('history.action.order', 'Order')],
  ['Order placed', (t) => t('history.action.placed', 'Order placed')],
  ['Order filled', (t) => t('trade.status.filled', 'Order filled')],
  ['Order cancelled', (t) => t('trade.status.cancelled', 'Order cancelled')],
  ['Order rejected', (t) => t('trade.order.rejected', 'Order rejected')],
  ['No fill', (t) => t('history.noFill', 'No fill')],
  ['Covered by Nuvra', (t) => t('send.fee.covered', 'Covered by Nuvra')],
  ['Shares', (t) => t('trade.buy.shares', 'Shares')],
  ['Fill price', (t) => t('history.fact.fillPrice', 'Fill price')],
  ['Limit price', (t) => t('trade.limit.price', 'Limit price')],
  ['Average price', (t) => t('assistant.trade.averagePrice', 'Average price')],
  ['Cost', (t) => t('prediction.positionRow.metrics.cost', 'Cost')],
  ['Returned', (t) => t('history.fact.returned', 'Returned')],
  ['Filled', (t) => t('history.fact.filled', 'Filled')],
  ['Fee', (t) => t('withdraw.fee', 'Fee')],
  ['Result', (t) => t('history.fact.result', 'Result')],
  ['Type', (t) => t('history.fact.type', 'Type')],
  ['Combo Buy', (t) => t('history.combo.buy', 'Combo Buy')],
  ['Combo Sell', (t) => t('history.combo.sell', 'Combo Sell')],
  ['Combo Redeem', (t) => t('history.combo.redeem', 'Combo Redeem')],
  ['Combo Merge', (t) => t('history.combo.merge', 'Combo Merge')],
  ['Combo Split', (t) => t('history.combo.split', 'Combo Split')],
]);

/**
 * Entries keep their words in English, since other parts of the app tell them apart by these. This is how a word
 * reads in the person's language; a word of the venue's own stays as it is.
 */
export const sayHistoryWord = (word: string, t: Translate): string => WORDS.get(word)?.(t) ?? word;
