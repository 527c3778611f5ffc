import { formatCompactCurrency, formatSignedUsd, withHyphen } from '@/core/figures';
import type { PnlTone } from '@/frame/docks/globalDock';
import { getPositionLivePrice, type PositionPrices } from './prices/positionPrices';
import { getRailFigures, type PredictionRailPosition } from './rail/railPosition';

/** Less than half a cent is neither profit nor loss. */
const SMALLEST_PNL = 0.005;

/**
 * What the positions have gained since they were bought, in dollars. One whose cost is not known counts as nothing;
 * where no cost is known, nobody knows the gain.
 */
export function getPositionsPnl(
  positions: readonly PredictionRailPosition[],
  prices: PositionPrices,
): number | undefined {
  const known = positions.flatMap(
    (position) => getRailFigures(position, getPositionLivePrice(prices.get(position.tokenId))).pnl ?? [],
  );
  if (known.length === 0 && positions.length > 0) return undefined;
  return known.reduce((sum, pnl) => sum + pnl, 0);
}

/** "+$12.34", "-$1.5K", "+$2.3M", "$0.00": with a hyphen, which is narrower than a minus. */
export function formatDockPnl(amount: number): string {
  const text =
    Math.abs(amount) >= 1000
      ? (amount > 0 ? '+' : '') + formatCompactCurrency(amount)
      : formatSignedUsd(amount);
  return withHyphen(text);
}

export function getDockPnlTone(amount: number): PnlTone {
  if (Math.abs(amount) < SMALLEST_PNL) return 'neutral';
  return amount > 0 ? 'positive' : 'negative';
}
