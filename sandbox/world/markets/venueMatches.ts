/*
 * Pairs the active Hyperliquid events with active Polymarket ones and reports, market by market,
 * where the contracts' rules part. Each Hyperliquid event goes through two matchers, one led by
 * the TWINS table and one by coin, day and price; a matcher that does not apply returns an empty
 * list, which the flattening drops. Both hand their pairings to toCluster, which derives the
 * relations from the listed differences. Nothing is kept between calls: the result follows from
 * the world and the clock.
 */
import { digest } from '../../api.ts';
import type { Sandbox } from '../../sandbox.ts';
import { dateText } from './catalogue/plans.ts';
import { DAY, type WorldEvent, type WorldMarket } from './catalogue/worldModel.ts';
import { eventStatus } from './unified.ts';
import { allEvents } from './world.ts';

/**
 * A side is null where that venue's rule is not known. In relationOf a 'different' entry outweighs
 * every 'unknown' one.
 */
interface Difference {
  field: string;
  state: 'different' | 'unknown';
  hyperliquid: string | null;
  polymarket: string | null;
}

/**
 * Without a counterpart `other` is undefined; the link then carries null Polymarket ids and counts
 * as a partial overlap.
 */
interface Pairing {
  label: string;
  own: WorldMarket;
  other: WorldMarket | undefined;
  differences: Difference[];
}

/** Questions with named answers that both venues ask: Hyperliquid's event id, and what Polymarket calls it. */
const TWINS: Record<string, { slug: string; family: string; openRules: Difference[] }> = {
  'question-23': {
    slug: 'what-will-the-central-bank-decide-at-its-next-meeting',
    family: 'policy_rate',
    openRules: [],
  },
  'question-24': {
    slug: 'which-nation-wins-the-next-world-cup',
    family: 'sports_tournament',
    openRules: [
      { field: 'cancellation', state: 'unknown', hyperliquid: null, polymarket: 'Resolves to "No"' },
    ],
  },
};

/**
 * The same form under which the world files its events, so findEvent can look the id up directly.
 */
const idOf = ({ platform, id }: WorldEvent) => `${platform}:${id}`;
const marketIdOf = ({ event, id }: WorldMarket) => `${event.platform}:${id}`;
const timeText = (at: number) => `${dateText(at)}, ${new Date(at).toISOString().slice(11, 16)} UTC`;
const dollars = (value: number) => `$${value.toLocaleString('en-US')}`;

/**
 * Compares the texts as displayed, not the raw values. Equal texts give an empty list, so callers
 * can spread the result.
 */
const differ = (field: string, hyperliquid: string, polymarket: string): Difference[] =>
  hyperliquid === polymarket ? [] : [{ field, state: 'different', hyperliquid, polymarket }];

/**
 * The order matters: a missing counterpart comes first, then known differences, then open
 * questions. Only an empty list makes a pair equivalent, as with matched answers of 'question-23';
 * those of 'question-24' carry an unknown cancellation rule and become 'aligned_unknown_rules'.
 */
function relationOf({ other, differences }: Pairing) {
  if (!other) return 'partial_overlap';
  if (differences.some(({ state }) => state === 'different')) return 'aligned_different_rules';
  return differences.length > 0 ? 'aligned_unknown_rules' : 'equivalent';
}

function toCluster(own: WorldEvent, other: WorldEvent, family: string, pairings: Pairing[]) {
  const isReviewed = own.id in TWINS;
  const evidence = [
    {
      field: 'deadline',
      hyperliquid: timeText(own.endsAt),
      polymarket: timeText(other.endsAt),
      comparison: own.endsAt === other.endsAt ? 'exact' : 'within_tolerance',
    },
  ];
  // The id depends on the two event ids alone, while evidenceRevision follows the deadlines, so a
  // moved deadline can change the revision but not the id.
  return {
    id: `xv_${digest(idOf(own), idOf(other)).slice(0, 24)}`,
    relation: isReviewed ? 'same_event' : 'related',
    confidence: isReviewed ? 'high' : 'medium',
    verification: isReviewed ? 'manual' : 'automatic',
    evidenceRevision: digest(evidence).slice(0, 24),
    reviewRevision: isReviewed ? 1 : 0,
    family,
    title: isReviewed ? other.title : own.title,
    hyperliquid: { eventId: idOf(own), title: own.title, marketIds: own.markets.map(marketIdOf) },
    polymarket: {
      eventId: idOf(other),
      slug: other.slug,
      title: other.title,
      marketIds: other.markets.map(marketIdOf),
      conditionIds: other.markets.map(({ conditionId }) => conditionId),
    },
    evidence,
    marketLinks: pairings.map((pairing) => ({
      label: pairing.label,
      hyperliquidMarketId: marketIdOf(pairing.own),
      polymarketMarketId: pairing.other ? marketIdOf(pairing.other) : null,
      polymarketConditionId: pairing.other?.conditionId ?? null,
      contractRelation: relationOf(pairing),
      differences: pairing.differences,
    })),
  };
}

/** Answers pair up by name. Hyperliquid's last answer stands for all that it does not name. */
function matchAnswers(own: WorldEvent, candidates: WorldEvent[]) {
  const twin = TWINS[own.id];
  // Without a twin the slug sought is undefined, which matches no event. Candidates are active
  // events only, so a twin that has ended yields no cluster.
  const other = candidates.find(({ slug }) => slug === twin?.slug);
  if (!twin || !other) return [];
  const named = own.markets.map(({ groupItemTitle }) => groupItemTitle);
  const rest = other.markets
    .map(({ groupItemTitle }) => groupItemTitle)
    .filter((name) => !named.includes(name));
  const pairings = own.markets.map((market): Pairing => {
    const counterpart = other.markets.find(({ groupItemTitle }) => groupItemTitle === market.groupItemTitle);
    // Say Hyperliquid lists A, B and Other, and Polymarket A, B, C and D. A and B take the twin's
    // open rules; Other finds no equal name and gets the text "A market each for C, D".
    const differences = counterpart
      ? twin.openRules
      : differ('outcome_scope', 'One market for all other answers', `A market each for ${rest.join(', ')}`);
    return { label: market.groupItemTitle ?? market.question, own: market, other: counterpart, differences };
  });
  return [toCluster(own, other, twin.family, pairings)];
}

/** A price question pairs up with the nearest rung of the same coin's ladder of the same day. */
function matchPrice(own: WorldEvent, candidates: WorldEvent[]) {
  const [market] = own.markets;
  if (own.odds.kind !== 'price' || !market) return [];
  const { asset, rungs } = own.odds;
  const [threshold = 0] = rungs;
  // Counts whole UTC days. Deadlines at 23:00 and at 01:00 the next morning do not pair, though
  // only two hours lie between them.
  const dayOf = ({ endsAt }: WorldEvent) => Math.floor(endsAt / DAY);
  return candidates.flatMap((other) => {
    if (other.odds.kind !== 'price' || other.odds.asset !== asset || dayOf(other) !== dayOf(own)) return [];
    // The strict comparison keeps the earlier rung on a tie: for 101,000 between rungs 100,000 and
    // 102,000, in that order, 100,000 wins. The ladder needs at least one rung, as reduce has no
    // starting value.
    const nearest = other.odds.rungs.reduce((best, rung) =>
      Math.abs(rung - threshold) < Math.abs(best - threshold) ? rung : best,
    );
    // The rung's index picks the market, so an event's markets must stand in the order of its
    // rungs. The price source is always listed as unknown, so a price pair is never 'equivalent'.
    const pairing = {
      label: `Above ${dollars(threshold)}`,
      own: market,
      other: other.markets[other.odds.rungs.indexOf(nearest)],
      differences: [
        ...differ('deadline', timeText(own.endsAt), timeText(other.endsAt)),
        ...differ('threshold', dollars(threshold), dollars(nearest)),
        { field: 'price_source', state: 'unknown', hyperliquid: 'Mark price', polymarket: null } as const,
      ],
    };
    return [toCluster(own, other, 'crypto_price', [pairing])];
  });
}

/** The events that are open on both venues, busiest on Hyperliquid first, with the rules in which they part. */
export function venueMatches(sandbox: Sandbox) {
  const openOn = (platform: string) =>
    allEvents(sandbox).filter(
      (event) => event.platform === platform && eventStatus(sandbox, event) === 'active',
    );
  const candidates = openOn('polymarket');
  // Sorting in place is harmless here, because filter has just made a new array.
  return openOn('hyperliquid')
    .sort((one, other) => other.volume24h - one.volume24h)
    .flatMap((own) => [...matchAnswers(own, candidates), ...matchPrice(own, candidates)]);
}
