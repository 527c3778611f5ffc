import { APP_CHAIN } from '@/core/sdk/chains';

/** Marks the row of the cash in the person's wallet on the venue, and is its key in the balance map. */
export const PREDICTION_CASH_BALANCE_SOURCE = 'prediction-cash';

const CASH_NAMES = ['polymarket cash', 'polymarket usd'];

export interface CashCandidate {
  balanceSource?: unknown;
  chainID?: unknown;
  symbol?: unknown;
  name?: unknown;
  valueUsd?: unknown;
  priceUsd?: unknown;
  uiAmount?: unknown;
}

const plain = (text: unknown) => (typeof text === 'string' ? text.trim().toLowerCase() : '');

/** Whether a row is cash for bets. The pUSD in the person's own wallet has the same address, and is not. */
export function isPredictionCashToken({ balanceSource, chainID, symbol, name }: CashCandidate): boolean {
  if (balanceSource === PREDICTION_CASH_BALANCE_SOURCE) return true;
  return plain(chainID) === APP_CHAIN.POLYGON && plain(symbol) === 'pusd' && CASH_NAMES.includes(plain(name));
}

/** What a row of prediction cash is worth in dollars; 0 for any other row. */
export function getPredictionCashTokenUsdValue(token: CashCandidate): number {
  if (!isPredictionCashToken(token)) return 0;
  const values = [Number(token.valueUsd), Number(token.priceUsd) * Number(token.uiAmount)];
  return values.find((value) => Number.isFinite(value) && value > 0) ?? 0;
}
