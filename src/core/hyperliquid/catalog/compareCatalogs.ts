/*
 * Compares two lists of events and reports the kinds of difference with how often each occurs. The
 * lists are first compared as wholes, then events are paired by id, and within a pair the markets
 * are paired by outcome id. An event or market without a counterpart shows up in the counts and
 * identities, but its details are not compared. Everything is gathered in one flat list of
 * categories, which is tallied at the end.
 */
import type { Hip4Event, Hip4OutcomeMarket } from './hip4Event';

/**
 * This order is the order of the reported categories, whatever order the differences were found
 * in.
 */
const CATEGORIES = [
  'event_count',
  'event_identity',
  'event_status',
  'market_count',
  'market_identity',
  'side_identity',
  'side_price',
  'volume',
  'payoff',
] as const;

type Hip4CatalogDifference = (typeof CATEGORIES)[number];

interface Hip4CatalogComparison {
  /** What differs at all, in a fixed order. */
  categories: Hip4CatalogDifference[];
  /**
   * How many times each was found: two events with another status give event_status 2. A category
   * that was not found has no key.
   */
  counts: Partial<Record<Hip4CatalogDifference, number>>;
  directEventCount: number;
  backendEventCount: number;
}

const PRICE_TOLERANCE = 0.01;

/** For diagnosis: how far the backend's catalogue is from the exchange's own. */
export function compareHip4Catalogs(
  direct: readonly Hip4Event[],
  backend: readonly Hip4Event[],
): Hip4CatalogComparison {
  const found: Hip4CatalogDifference[] = [
    ...(direct.length === backend.length ? [] : ['event_count' as const]),
    ...(haveSameIds(
      direct.map(({ id }) => id),
      backend.map(({ id }) => id),
    )
      ? []
      : ['event_identity' as const]),
    ...direct.flatMap((event) => {
      // Starting from the direct list is enough, as an event that only the backend has already
      // changes the identities.
      const twin = backend.find(({ id }) => id === event.id);
      return twin ? compareEvents(event, twin) : [];
    }),
  ];
  const counts: Hip4CatalogComparison['counts'] = {};
  for (const category of found) counts[category] = (counts[category] ?? 0) + 1;
  return {
    categories: CATEGORIES.filter((category) => counts[category]),
    counts,
    directEventCount: direct.length,
    backendEventCount: backend.length,
  };
}

function compareEvents(direct: Hip4Event, backend: Hip4Event): Hip4CatalogDifference[] {
  const isSettled = direct.markets.every(({ outcomeId }) => direct.settledOutcomeIds.includes(outcomeId));
  const idsOf = ({ markets }: Hip4Event) => markets.map(({ outcomeId }) => String(outcomeId));
  const differences: Record<string, boolean> = {
    event_status: (backend.backendStatus === 'settled') !== isSettled,
    payoff: fingerprint(direct) !== fingerprint(backend),
    market_count: direct.markets.length !== backend.markets.length,
    market_identity: !haveSameIds(idsOf(direct), idsOf(backend)),
  };
  return [
    ...CATEGORIES.filter((category) => differences[category]),
    ...direct.markets.flatMap((market) => {
      const twin = backend.markets.find(({ outcomeId }) => outcomeId === market.outcomeId);
      return twin ? compareMarkets(market, twin) : [];
    }),
  ];
}

function compareMarkets(direct: Hip4OutcomeMarket, backend: Hip4OutcomeMarket): Hip4CatalogDifference[] {
  const namesOf = ({ yesCoin, noCoin, sideNames }: Hip4OutcomeMarket) =>
    JSON.stringify([yesCoin, noCoin, sideNames]);
  // Five percent of the backend's volume, but at least 1: for 1000 it is 50, for 10 it is 1. An
  // unknown backend volume makes this NaN, and then the volume counts as different.
  const volumeTolerance = Math.max(1, Math.abs(backend.volume24h) * 0.05);
  const differences: Record<string, boolean> = {
    side_identity: namesOf(direct) !== namesOf(backend),
    side_price:
      isFarApart(direct.yesPrice, backend.yesPrice, PRICE_TOLERANCE) ||
      isFarApart(direct.noPrice, backend.noPrice, PRICE_TOLERANCE),
    volume: isFarApart(direct.volume24h, backend.volume24h, volumeTolerance),
  };
  return CATEGORIES.filter((category) => differences[category]);
}

/**
 * Order does not matter, but duplicates do: two of the same id are not equal to one. The lists are
 * copied because sort works in place.
 */
const haveSameIds = (one: string[], other: string[]): boolean =>
  JSON.stringify([...one].sort()) === JSON.stringify([...other].sort());

/** An unknown number is far from every other. */
const isFarApart = (one: number, other: number, tolerance: number): boolean =>
  !(Math.abs(one - other) <= tolerance);

/**
 * The markets keep their order here, so the same markets listed in another order count as a payoff
 * difference, though not as a market_identity one.
 */
const fingerprint = ({ type, priceBinary, priceTouch, priceBucket, markets }: Hip4Event): string =>
  JSON.stringify([
    type,
    priceBinary,
    priceTouch,
    priceBucket,
    markets.map(({ outcomeId, name, description, sideNames }) => [outcomeId, name, description, sideNames]),
  ]);
