import type { ComboPositionLeg, PredictionPosition } from '@/core/positions/predictionPosition';
import { serverNow } from '@/core/serverClock';

/** An open position whose market ends within this time is about to be decided. */
export const RESOLVING_SOON_WINDOW_MS = 86_400_000;

/** A settled position that pays no more than a cent was lost. */
export const WORTH_COLLECTING = 0.01;

const readDate = (text: string | undefined): number | undefined => {
  const time = Date.parse(text ?? '');
  return Number.isNaN(time) ? undefined : time;
};

const isSettledLeg = ({ status }: ComboPositionLeg) => status?.startsWith('RESOLVED') ?? false;

/** When the position's market ends; a combo's last undecided one. In milliseconds. */
export function getPositionEndTime(position: PredictionPosition): number | undefined {
  if (!position.isCombo) return readDate(position.placedAt);
  const legs = (position.comboLegs ?? []).filter((leg) => !isSettledLeg(leg));
  const ends = legs.flatMap(({ endDate }) => readDate(endDate) ?? []);
  return ends.length > 0 ? Math.max(...ends) : undefined;
}

/** None while the position is open. */
export function getPositionSettlement(position: PredictionPosition): 'won' | 'lost' | undefined {
  if (position.status === 'open') return undefined;
  if (position.isCombo && position.comboStatus === 'RESOLVED_WIN') return 'won';
  if (position.isCombo && position.comboStatus === 'RESOLVED_LOSS') return 'lost';
  return position.potentialPayout > WORTH_COLLECTING ? 'won' : 'lost';
}

/** Its payout can be collected from here. */
export function isCollectablePosition(position: PredictionPosition): boolean {
  const { isCombo, status, conditionId, predictionAccount } = position;
  const canCollect = !isCombo && status === 'resolved' && Boolean(conditionId);
  return canCollect && predictionAccount?.kind !== 'linked' && isWinningSettledPosition(position);
}

/** It has won and waits for its payout, whoever can collect that. */
export function isWinningSettledPosition(position: PredictionPosition): boolean {
  const { redeemable, potentialPayout, valueUnavailable, predictionAccount } = position;
  // The stake stands in for a payout that is not known.
  const pays = potentialPayout > WORTH_COLLECTING && !valueUnavailable;
  return redeemable === true && pays && predictionAccount?.canRedeem !== false;
}

export interface ScoreboardGroup {
  key: 'live' | 'resolving' | 'settled';
  positions: PredictionPosition[];
}

export interface ScoreboardOptions {
  now?: number;
  /** How the live ones are sorted: the first to end, or the most valuable, comes first. */
  liveSort?: 'ending' | 'value';
  /** What a position is worth, for instance at its live price. */
  valueFor?: (position: PredictionPosition) => number;
}

/** Sorts positions into those that run, those about to be decided, and those that are over. */
export function groupScoreboardPositions(
  positions: readonly PredictionPosition[],
  options: ScoreboardOptions = {},
): ScoreboardGroup[] {
  const { now = serverNow(), liveSort = 'ending', valueFor = getListedValue } = options;
  const groups = { live: [], resolving: [], settled: [] } as Record<
    ScoreboardGroup['key'],
    PredictionPosition[]
  >;
  for (const position of positions) {
    const end = getPositionEndTime(position);
    const isResolving = end !== undefined && end - now <= RESOLVING_SOON_WINDOW_MS;
    groups[position.status !== 'open' ? 'settled' : isResolving ? 'resolving' : 'live'].push(position);
  }
  const byValue = (value: typeof valueFor) => (one: PredictionPosition, other: PredictionPosition) =>
    value(other) - value(one);
  groups.live.sort(liveSort === 'value' ? byValue(valueFor) : byEndTime);
  groups.resolving.sort(byEndTime);
  groups.settled.sort(
    (one, other) => Number(hasWon(other)) - Number(hasWon(one)) || byValue(getListedValue)(one, other),
  );
  return (['live', 'resolving', 'settled'] as const)
    .map((key) => ({ key, positions: groups[key] }))
    .filter((group) => group.positions.length > 0);
}

const getListedValue = ({ potentialPayout }: PredictionPosition) => potentialPayout;
const hasWon = (position: PredictionPosition) => getPositionSettlement(position) === 'won';

/** Those without an end come last. */
function byEndTime(one: PredictionPosition, other: PredictionPosition): number {
  const endOf = (position: PredictionPosition) => getPositionEndTime(position) ?? Number.MAX_VALUE;
  return endOf(one) - endOf(other);
}

/** In dollars. */
export function getPaysIfWin({
  isCombo,
  comboPotentialPayout,
  size = 0,
}: PredictionPosition): number | undefined {
  const pays = isCombo ? comboPotentialPayout : size > 0 ? size : undefined;
  return Number.isFinite(pays) ? pays : undefined;
}

/** By how many cents the price has moved. */
export function getMoveInCents(price?: number | null, reference?: number | null): number | undefined {
  const points = Math.round(((price ?? Number.NaN) - (reference ?? Number.NaN)) * 100);
  return Number.isFinite(points) && Number(reference) > 0 ? points : undefined;
}

export interface ComboLegProgress {
  total: number;
  won: number;
  lost: number;
  open: number;
  /** One for each leg. */
  segments: ('won' | 'lost' | 'open')[];
}

export function getComboLegProgress({
  comboLegs: legs = [],
  comboLegsTotal: total = legs.length,
}: Pick<PredictionPosition, 'comboLegs' | 'comboLegsTotal'>): ComboLegProgress {
  const results = legs.map(({ status }) =>
    status === 'RESOLVED_WIN' ? 'won' : status === 'RESOLVED_LOSS' ? 'lost' : 'open',
  );
  const won = results.filter((result) => result === 'won').length;
  const lost = results.filter((result) => result === 'lost').length;
  const segments = Array.from({ length: total }, (_, index) => results[index] ?? 'open');
  return { total, won, lost, open: Math.max(0, total - won - lost), segments };
}
