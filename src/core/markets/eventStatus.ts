import type { UnifiedEvent, UnifiedMarket } from '@/core/predictions/unifiedRecords';
import { serverNow } from '@/core/serverClock';
import { inEnglish, type Translate } from '@/core/translate';

export type EventStatus = 'resolved' | 'closed' | 'awaiting_resolution' | 'closing_soon' | 'open';

export interface EventStatusInfo {
  status: EventStatus;
  timeLabel?: string;
  isClosingSoon: boolean;
}

type DateLike = string | number | Date | null | undefined;

const MINUTE_MS = 60_000;

/**
 * "59m", "23h", "6d", "2w"; closing soon means within a day. None once the date has passed. `t` comes from
 * `@/ui/language`.
 */
export function getTimeRemaining(
  endDate: DateLike,
  now = serverNow(),
  t: Translate = inEnglish,
): { label: string; isClosingSoon: boolean } | undefined {
  const left = timeOf(endDate) - now;
  if (!(left > 0)) return undefined;
  const minutes = Math.floor(left / MINUTE_MS);
  const hours = Math.floor(minutes / 60);
  const days = Math.floor(hours / 24);
  const isClosingSoon = hours < 24;
  const label =
    minutes < 60
      ? t('prediction.time.minutes', '{{number}}m', { number: String(minutes) })
      : hours < 24
        ? t('prediction.time.hours', '{{number}}h', { number: String(hours) })
        : days < 7
          ? t('prediction.time.days', '{{number}}d', { number: String(days) })
          : t('prediction.time.weeks', '{{number}}w', { number: String(Math.floor(days / 7)) });
  return { label, isClosingSoon };
}

/**
 * What the event's badge says. `market` is normally the event's primary one. What stays on screen gives the time
 * itself (`useMinute`), or it would stand still.
 */
export function getEventStatusInfo(
  event: UnifiedEvent,
  market?: UnifiedMarket,
  now = serverNow(),
  t: Translate = inEnglish,
): EventStatusInfo {
  if (event.status !== 'active') return { status: 'resolved', isClosingSoon: false };
  if (market && (market.tradingActive === false || market.status !== 'open')) {
    return { status: 'closed', timeLabel: 'Closed', isClosingSoon: false };
  }
  const endDate = extractClosureDate(event, market);
  if (timeOf(endDate) < now) {
    return { status: 'awaiting_resolution', timeLabel: 'Awaiting Resolution', isClosingSoon: false };
  }
  const remaining = getTimeRemaining(endDate, now, t);
  if (!remaining) return { status: 'open', isClosingSoon: false };
  const { label, isClosingSoon } = remaining;
  return { status: isClosingSoon ? 'closing_soon' : 'open', timeLabel: label, isClosingSoon };
}

/** The short form for filters: it looks neither at the market's trading nor at an end date that has passed. */
export function resolveEventStatus(
  event: UnifiedEvent,
  market?: UnifiedMarket,
): 'resolved' | 'closing_soon' | 'open' {
  if (event.status !== 'active') return 'resolved';
  return getTimeRemaining(extractClosureDate(event, market))?.isClosingSoon ? 'closing_soon' : 'open';
}

export function extractClosureDate(event: UnifiedEvent, market?: UnifiedMarket): string | undefined {
  return event.endDate ?? market?.endDate ?? undefined;
}

/** NaN for a date that is absent or unreadable: it is neither before nor after anything. */
const timeOf = (date: DateLike): number => (date ? new Date(date).getTime() : Number.NaN);
