import type { TraderScore, WalletSummary } from './traderRecord';

export interface TraderFigures {
  summary?: WalletSummary;
  score?: TraderScore;
}

const NOTHING: ReadonlyMap<string, TraderFigures> = new Map();

/**
 * What is known now of the wallets with these addresses, by address in lower case. The traders' part of the app will
 * bring it, with cards and a screen of their own; until then a saved trader shows what was stored of them.
 */
export function useTraderFigures(_addresses: readonly string[]): ReadonlyMap<string, TraderFigures> {
  return NOTHING;
}
