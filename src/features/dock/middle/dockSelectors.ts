import { MISSING } from '@/core/figures';
import { isUpOrDownEvent } from '@/core/markets/eventFacts';
import { sayOutcome } from '@/core/markets/texts/outcomeTexts';
import type { PolymarketPositionRecord } from '@/core/positions/positionRecords';
import { parseNumeric } from '@/core/records';
import { formatDockPnl, getDockPnlTone } from '@/features/positions/positionPnl';
import type { DockMiddle } from '@/frame/docks/globalDock';
import { t } from '@/ui/language';
import { type ComboTrayModel, formatPickCount, getPendingComboAction } from '../combo/comboTrayModel';

export type MiddleOf<Kind extends DockMiddle['kind']> = Extract<DockMiddle, { kind: Kind }>;
type Row = PolymarketPositionRecord;

interface DockTeam {
  name: string;
  abbreviation?: string | null;
}

/** What the dock reads of a game. */
export interface DockGame {
  gameId: string;
  slug?: string | null;
  live?: boolean;
  markets?: readonly { conditionId: string }[];
  homeTeam: DockTeam;
  awayTeam: DockTeam;
  score?: { home?: number; away?: number } | null;
  period?: string | null;
  timeRemaining?: string | null;
}

/** What the dock reads of an up-or-down round. Its times are in seconds. */
export interface DockRound {
  slug: string;
  asset: string;
  candleStartTime: number;
  candleEndTime: number;
  isResolved: boolean;
}

interface LiveGamePosition {
  position: Row;
  game: DockGame;
}

const DAY_MS = 86_400_000;
const orZero = (value: unknown) => parseNumeric(value) ?? 0;

export function isOpenDockPosition(row: Row): boolean {
  return Number(row.size) > 0 && Boolean(row.tokenId) && !row.redeemable && row.closed !== true;
}

/** The row at the price at which every screen counts it. */
export const priceRow = (row: Row, livePrice: number | null): Row =>
  livePrice === null
    ? row
    : {
        ...row,
        currentPrice: livePrice,
        value: row.size === undefined ? row.value : row.size * livePrice,
      };

/** By the names of its event or market. The feed does not name every game. */
function isInGame({ eventSlug, slug, conditionId }: Row, game: DockGame): boolean {
  return (
    [eventSlug, slug].some((name) => name && (name === game.slug || name === game.gameId)) ||
    (game.markets ?? []).some((market) => market.conditionId === conditionId)
  );
}

/** Of the positions in games that are being played, the one with the largest stake. */
export function findLiveGamePosition(
  rows: readonly Row[],
  games: readonly DockGame[],
): LiveGamePosition | null {
  const liveGames = games.filter(({ live }) => live);
  let best: LiveGamePosition | undefined;
  for (const position of rows.filter(isOpenDockPosition)) {
    const game = liveGames.find((one) => isInGame(position, one));
    if (game && (!best || orZero(position.initialValue) > orZero(best.position.initialValue))) {
      best = { position, game };
    }
  }
  return best ?? null;
}

/** The feed's "q3" as "Q3", and its "1h" as "H1": before a clock, that would read as an hour. */
const shortenPeriod = (period: string | null | undefined) =>
  period?.replace(/^(\d)h$/i, 'h$1').replace(/^[a-z]\d$/, (code) => code.toUpperCase());

export function getDockLiveMiddle({ position, game }: LiveGamePosition): MiddleOf<'live'> {
  const [away, home] = [game.awayTeam, game.homeTeam].map(({ abbreviation, name }) => abbreviation || name);
  const { score } = game;
  // Of some tennis matches only the feed's own text is known.
  const isCounted = score?.home !== undefined && score.away !== undefined;
  const { currentPrice, avgPrice } = position;
  const cents = (price: unknown) => Math.round(orZero(price) * 100);
  const isComparable = typeof currentPrice === 'number' && typeof avgPrice === 'number';
  const move = isComparable ? cents(currentPrice) - cents(avgPrice) : 0;
  return {
    kind: 'live',
    gameId: game.gameId,
    score: isCounted ? `${away} ${score.away}–${score.home} ${home}` : `${away} – ${home}`,
    clock: [shortenPeriod(game.period), game.timeRemaining].filter(Boolean).join(' ') || null,
    price: parseNumeric(currentPrice) === undefined ? MISSING : `${cents(currentPrice)}¢`,
    move: move === 0 ? null : `${move > 0 ? '▲' : '▼'}${Math.abs(move)}`,
    moveTone: getDockPnlTone(move),
  };
}

/** Of the positions in rounds, the one that ends first. An end date can be a bare day, hence the day of grace. */
export function findUpDownRoundPosition(rows: readonly Row[], nowMs: number): Row | null {
  let best: { row: Row; end: number } | undefined;
  for (const row of rows) {
    if (!isOpenDockPosition(row) || !isUpOrDownEvent({ title: row.marketTitle ?? '' })) continue;
    const end = parseNumeric(Date.parse(row.endDate ?? '')) ?? Number.MAX_SAFE_INTEGER;
    if (end >= nowMs - DAY_MS && (!best || end < best.end)) best = { row, end };
  }
  return best?.row ?? null;
}

export const getRoundSlug = (position: Row): string => position.slug || position.eventSlug || '';

/** Null once the round is over. */
export function getDockRoundMiddle(
  round: Pick<DockRound, 'asset' | 'candleEndTime' | 'isResolved'> & { position: Row; nowMs: number },
): MiddleOf<'round'> | null {
  const { position, asset, candleEndTime, isResolved, nowMs } = round;
  const endTimeMs = candleEndTime * 1000;
  if (isResolved || !Number.isFinite(endTimeMs) || endTimeMs <= nowMs) return null;
  const [value, cost] = [parseNumeric(position.value), parseNumeric(position.initialValue)];
  const pnl = value === undefined || cost === undefined ? undefined : value - cost;
  return {
    kind: 'round',
    slug: getRoundSlug(position),
    title: `${asset} ${sayOutcome(position.outcome ?? '', t)}`.trim(),
    endTimeMs,
    pnl: pnl === undefined ? MISSING : formatDockPnl(pnl),
    pnlTone: getDockPnlTone(pnl ?? 0),
  };
}

export function getDockComboMiddle(
  model: ComboTrayModel | null,
  pickCount: number,
): MiddleOf<'combo'> | null {
  if (!model) return null;
  const { action, tone, warning } = model;
  const title =
    action === getPendingComboAction() ? t('dock.combo.title', 'Combo') : formatPickCount(pickCount);
  return { kind: 'combo', title, action, tone, warning };
}

interface DockCandidates {
  combo: MiddleOf<'combo'> | null;
  live: MiddleOf<'live'> | null;
  round: MiddleOf<'round'> | null;
  positionsCount: number;
  /** Missing where nobody knows it. */
  positionsPnl: number | undefined;
}

export function selectDockMiddle({
  combo,
  live,
  round,
  positionsCount,
  positionsPnl,
}: DockCandidates): DockMiddle {
  const urgent = combo ?? live ?? round;
  if (urgent) return urgent;
  if (positionsCount <= 0) return { kind: 'empty' };
  return {
    kind: 'positions',
    count: positionsCount,
    pnl: positionsPnl === undefined ? MISSING : formatDockPnl(positionsPnl),
    pnlTone: getDockPnlTone(positionsPnl ?? 0),
  };
}

export function isDockMiddleLive({ kind }: DockMiddle): boolean {
  return kind === 'combo' || kind === 'live' || kind === 'round';
}
