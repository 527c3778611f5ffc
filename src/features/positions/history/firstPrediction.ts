import type { FreePrediction } from '@/core/trading/purchases/purchaseStore';
import type { HistoryEntry } from './historyEntry';

/** The venue lists a trade with the second in which its chain has made it. */
const SAME_TRADE_MS = 10 * 60_000;
const COVERED = 'Covered by Nuvra';

/** Nuvra pays for somebody's first prediction: it has cost them nothing, and all that it brings is gained. */
export function noteFreePrediction(entries: readonly HistoryEntry[], free: FreePrediction | undefined): void {
  if (!free) return;
  const { marketId, boughtAt, cost } = free;
  const ofMarket = entries.filter(
    ({ source: { _platform, data } }) =>
      _platform === 'polymarket' && data.conditionId?.toLowerCase() === marketId.toLowerCase(),
  );
  const bought = ofMarket.find(
    ({ action, timestamp }) => action === 'Bought' && Math.abs(timestamp - boughtAt) < SAME_TRADE_MS,
  );
  if (bought) Object.assign(bought, { amount: 0, amountLabel: COVERED });
  for (const entry of ofMarket) {
    const isSame = !bought || entry.outcome === bought.outcome;
    if (entry.kind === 'result' && entry.pnl !== undefined && isSame) entry.pnl += cost;
  }
}
