import type { ParsedOutcome } from '@/core/markets/outcomes/marketOutcomes';

/** How far outcomes moved within a day. A change is in dollars for one share: 0.03 is a move of three cents. */

export interface MarketChange {
  id?: string | number | null;
  conditionId?: string | null;
  /** Of the market's first outcome. */
  oneDayPriceChange?: number | null;
}

type Moved = Pick<ParsedOutcome, 'id' | 'marketId' | 'conditionId' | 'outcomeIndex'>;
type Priced = Pick<ParsedOutcome, 'id' | 'probability'>;

/** The change of each outcome by its id; null where nothing says it. */
export function getOutcomePriceChanges(
  markets: readonly MarketChange[],
  outcomes: readonly Moved[],
  fallback?: MarketChange,
): Map<string, number | null> {
  const byKey = new Map<string, MarketChange>();
  for (const market of markets) {
    for (const key of [market.id, market.conditionId]) if (key != null) byKey.set(String(key), market);
  }
  const marketOf = ({ marketId, conditionId }: Moved) =>
    byKey.get(String(marketId)) ??
    byKey.get(String(conditionId)) ??
    (markets.length <= 1 ? fallback : undefined);

  const seen = new Map<MarketChange, number>();
  const shown = outcomes.map((outcome) => {
    const market = marketOf(outcome);
    const position = market ? (seen.get(market) ?? 0) : 0;
    if (market) seen.set(market, position + 1);
    return { outcome, market, position };
  });
  return new Map(
    shown.map(({ outcome, market, position }) => {
      // Rows are sorted by chance, so their own order says nothing about which side a change belongs to.
      const index = outcome.outcomeIndex ?? position;
      return [outcome.id ?? '', market ? changeAt(index, market, seen.get(market) ?? 0) : null];
    }),
  );
}

/** The changes as they stand now: each has moved on as far as its price has since it was read. */
export function withLiveMoves(
  changes: ReadonlyMap<string, number | null>,
  read: readonly Priced[],
  live: readonly Priced[],
): Map<string, number | null> {
  const readPrices = new Map(read.map(({ id, probability }) => [id, probability]));
  return new Map(
    live.map(({ id, probability }) => {
      const change = changes.get(id ?? '') ?? null;
      return [id ?? '', change === null ? null : change + probability - (readPrices.get(id) ?? probability)];
    }),
  );
}

function changeAt(index: number, { oneDayPriceChange: change }: MarketChange, shown: number): number | null {
  if (typeof change !== 'number' || !Number.isFinite(change)) return null;
  if (index === 0) return change;
  // Only in a market of two does the other side move the other way.
  return index === 1 && shown <= 2 ? -change : null;
}

interface PriceMove {
  /** Whole and never 0. */
  cents: number;
  tone: 'up' | 'down';
}

export function getOutcomePriceMove(change: number | null | undefined): PriceMove | null {
  if (typeof change !== 'number' || !Number.isFinite(change)) return null;
  const cents = Math.round(change * 100);
  return cents === 0 ? null : { cents, tone: cents > 0 ? 'up' : 'down' };
}

const arrow = ({ tone }: PriceMove) => (tone === 'up' ? '▲' : '▼');

/** "▲ 3¢ today". */
export function getOutcomeMoveLine(
  change: number | null | undefined,
  { suffix, flatLabel }: { suffix?: string; flatLabel?: string } = {},
): { text: string; tone: 'up' | 'down' | 'flat' } | null {
  const move = getOutcomePriceMove(change);
  if (move) {
    const text = `${arrow(move)} ${Math.abs(move.cents)}¢`;
    return { text: suffix ? `${text} ${suffix}` : text, tone: move.tone };
  }
  return flatLabel && Number.isFinite(change) ? { text: flatLabel, tone: 'flat' } : null;
}

/** "▲3". */
export function formatCompactOutcomeChange(change: number | null | undefined) {
  const move = getOutcomePriceMove(change);
  return move && { label: `${arrow(move)}${Math.abs(move.cents)}`, tone: move.tone };
}
