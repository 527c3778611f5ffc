import type { Hip4BuyInputActionPayload } from './hip4Buy';

/** A purchase of "No" on an outcome of the sandbox's exchange. */
export const hip4Purchase: Hip4BuyInputActionPayload = {
  eventTitle: 'A spot HYPE fund is approved this quarter',
  outcomeId: 301,
  side: 'NO',
  action: 'buy',
  quoteAsset: 'USDC',
  yesPrice: 0.47,
  noPrice: 0.53,
  sideNames: ['Yes', 'No'],
  yesCoin: '#3010',
  noCoin: '#3011',
};
