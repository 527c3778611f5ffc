import { relativeChange, SAMPLE_CHANGE, SAMPLE_INTERVAL_MS, type TimedPrice } from './priceBuffer';

/** The points of one series, for components that draw from ordinary state. */
export interface TrackedPoints {
  /** Another series' list counts as empty. */
  scopeKey: string;
  points: readonly TimedPrice[];
}

/** An hour of a lively price. */
const MOST_POINTS = 3600;

/** Whether a price comes so soon after the last and is so near to it that it can be left out. */
export function isNegligible({ price, timestamp }: TimedPrice, last: TimedPrice): boolean {
  return (
    last.timestamp > 0 &&
    timestamp - last.timestamp < SAMPLE_INTERVAL_MS &&
    relativeChange(price, last.price) < SAMPLE_CHANGE
  );
}

export function addTrackedPoint(tracked: TrackedPoints, scopeKey: string, point: TimedPrice): TrackedPoints {
  const known = tracked.scopeKey === scopeKey ? tracked.points : [];
  // An open price can arrive after later prices: the list stays in time order.
  const place = known.findLastIndex(({ timestamp }) => timestamp <= point.timestamp) + 1;
  const before = known[place - 1];
  if (before?.price === point.price && before.timestamp === point.timestamp) return tracked;
  return { scopeKey, points: [...known.slice(0, place), point, ...known.slice(place)].slice(-MOST_POINTS) };
}
