import { formatUsd, MISSING } from '@/core/figures';
import { parseNumeric } from '@/core/records';
import { formatNumber } from '@/platform/formats';
import type { PredictionPosition } from './predictionPosition';

/** A position's figures at one price. What is not known is missing, never 0. */
export interface PositionPresentation {
  /** Per share. */
  price?: number;
  size?: number;
  cost?: number;
  value?: number;
  pnl?: number;
  pnlPercent?: number;
}

type PricedPosition = Pick<
  PredictionPosition,
  'curPrice' | 'size' | 'stake' | 'potentialPayout' | 'costUnavailable' | 'valueUnavailable'
>;

export const finitePositionNumber = (value: unknown): value is number => Number.isFinite(value);

const known = (value: unknown) => (finitePositionNumber(value) ? value : undefined);

/** What a position is worth at the live price, or else at the last one known. */
export function getPositionPresentation(
  position: PricedPosition,
  livePrice?: number | null,
): PositionPresentation {
  const price = known(livePrice) ?? known(position.curPrice);
  const size = known(position.size);
  const cost = position.costUnavailable ? undefined : known(position.stake);
  const listedValue = position.valueUnavailable ? undefined : known(position.potentialPayout);
  const value = price !== undefined && size !== undefined ? price * size : listedValue;
  const pnl = value !== undefined && cost !== undefined ? value - cost : undefined;
  const pnlPercent = pnl !== undefined && cost !== undefined && cost > 0 ? (pnl / cost) * 100 : undefined;
  return { price, size, cost, value, pnl, pnlPercent };
}

/** "$1,234.50". */
export const positionMoney = formatUsd;

/** "1,234.5679". */
export function positionShares(shares: number | null | undefined): string {
  if (!finitePositionNumber(shares)) return MISSING;
  return formatNumber(shares, { maximumFractionDigits: 4 });
}

interface PositionMatchup {
  title: string;
  opponent?: string;
  /** "Spring Open · WTA". */
  eventLabel?: string;
  league?: 'WTA' | 'ATP';
}

const MATCHUP = /^([^:]+):\s*(.+?)\s+vs\.?\s+(.+)$/i;
const TENNIS = /(?:^|\s)(WTA|ATP)$/i;

/** The two sides of a game whose question reads "League: One vs. Other"; any other question is its own title. */
export function getPositionMatchup({
  question,
  isSportsMarket,
}: Pick<PredictionPosition, 'question' | 'isSportsMarket'>): PositionMatchup {
  const [, prefix, side, opponent] = (!question.includes('?') && MATCHUP.exec(question)) || [];
  if (!prefix || !side || !opponent) return { title: question };
  const event = prefix.trim();
  const league = TENNIS.exec(event)?.[1]?.toUpperCase() as PositionMatchup['league'];
  if (!league && !isSportsMarket) return { title: question };
  const name = event.replace(TENNIS, '').trim();
  const eventLabel = league && name ? `${name} · ${league}` : event;
  return { title: side.trim(), opponent: opponent.trim(), eventLabel, league };
}

/** A smaller balance of a combo is what rounding has left. */
export const COMBO_POSITION_MIN_DISPLAY_SHARES = 0.005;

/** Some time after these ends, the venue pays a combo by itself. */
export const isComboPaying = (status: string | null | undefined): boolean =>
  status === 'RESOLVED_WIN' || status === 'RESOLVED_PARTIAL';

export function shouldDisplayComboPosition(combo: {
  status?: string | null;
  sharesBalance?: number | string | null;
}): boolean {
  const { status } = combo;
  const isLive = !status || status === 'OPEN' || status === 'PARTIAL';
  // A balance that nobody knows is no lack of one.
  const shares = parseNumeric(combo.sharesBalance) ?? Number.POSITIVE_INFINITY;
  return (isLive || isComboPaying(status)) && shares >= COMBO_POSITION_MIN_DISPLAY_SHARES;
}
