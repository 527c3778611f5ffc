import type {
  UpOrDownCatalog,
  UpOrDownMarket,
  UpOrDownOutcome,
  UpOrDownTimeframe,
} from '@/core/rounds/round';
import { t } from '@/ui/language';
import { getMarketTradeDisabledReason } from '../orders/roundOrder';

/** Where a round stands in its series. All times are seconds. */

interface RoundPresentation {
  label: string;
  /** Seconds until the round begins or ends; null when neither is awaited. */
  countdown: number | null;
}

export function getRoundPresentation(round: UpOrDownMarket, now: number): RoundPresentation {
  const { lifecycle, isResolved, candleStartTime, candleEndTime } = round;
  const until = (time: number | undefined) => (time === undefined ? null : Math.max(0, time - now));
  const over = (label: string) => ({ label, countdown: null });
  if (lifecycle === 'CANCELLED') return over(t('upOrDown.round.cancelled', 'Cancelled'));
  if (isResolved || lifecycle === 'RESOLVED') return over(t('upOrDown.round.resolved', 'Resolved'));
  if (lifecycle === 'AWAITING_RESOLUTION') {
    return over(t('upOrDown.round.awaiting', 'Awaiting resolution'));
  }
  if (candleEndTime !== undefined && candleEndTime <= now) return over(t('upOrDown.round.closed', 'Closed'));
  if (lifecycle === 'UPCOMING' || (candleStartTime !== undefined && candleStartTime > now)) {
    return { label: t('upOrDown.round.upcoming', 'Upcoming'), countdown: until(candleStartTime) };
  }
  if (lifecycle === 'LOCKED') return over(t('upOrDown.round.locked', 'Locked'));
  const label = getMarketTradeDisabledReason(round)
    ? t('upOrDown.round.unavailable', 'Unavailable')
    : t('upOrDown.round.live', 'Live');
  return { label, countdown: until(candleEndTime) };
}

type Series = UpOrDownTimeframe | null | undefined;

const byStart = (one: UpOrDownMarket, other: UpOrDownMarket) =>
  (one.candleStartTime ?? 0) - (other.candleStartTime ?? 0);

/** Oldest first. */
export const getLatestPastRounds = (series: Series, count = 4): UpOrDownMarket[] =>
  series && count > 0 ? [...series.past].sort(byStart).slice(-count) : [];

const ROUNDS_TO_EACH_SIDE = 3;

/** The current round between its neighbours, oldest first. */
export function getRoundRailMarkets(series: UpOrDownTimeframe): UpOrDownMarket[] {
  const rounds = [
    ...getLatestPastRounds(series, ROUNDS_TO_EACH_SIDE),
    ...(series.current ? [series.current] : []),
    ...series.upcoming.slice(0, ROUNDS_TO_EACH_SIDE),
  ];
  return [...new Map(rounds.map((round) => [round.slug, round])).values()].sort(byStart);
}

const isOpen = (round: UpOrDownMarket | null) => round?.lifecycle === 'OPEN';

export function findCurrentRound(series: Series): UpOrDownMarket | null {
  if (!series) return null;
  return isOpen(series.current) ? series.current : (series.upcoming.find(isOpen) ?? null);
}

export const getHistoricalRoundOutcome = ({
  resolution,
  resolvedOutcome,
  settlementOutcome,
}: UpOrDownMarket): UpOrDownOutcome | undefined =>
  resolution?.outcome ?? resolvedOutcome ?? settlementOutcome;

/** Whoever still has something to collect is not taken away from it. */
export const shouldAutoAdvanceAfterResolution = ({
  hasPosition,
  hasReleasedSettlement,
}: {
  hasPosition: boolean;
  hasReleasedSettlement: boolean;
}): boolean => !hasPosition || hasReleasedSettlement;

/** The round to go on with; null while the series has none that is open. */
export function findOpenRoundAfterResolution(
  catalog: Pick<UpOrDownCatalog, 'data'> | null | undefined,
  resolvedSlug: string,
  series?: { asset?: string; timeframe?: string } | null,
): UpOrDownMarket | null {
  if (!catalog) return null;
  const holdsRound = ({ past, current, upcoming }: UpOrDownTimeframe) =>
    [...past, current, ...upcoming].some((round) => round?.slug === resolvedSlug);
  const own = catalog.data.flatMap(({ timeframes }) => Object.values(timeframes)).find(holdsRound);
  const named = catalog.data.find(({ asset }) => asset === series?.asset)?.timeframes[
    series?.timeframe ?? ''
  ];
  const next = findCurrentRound(own ?? named);
  return next?.slug === resolvedSlug ? null : next;
}
