import { createHash } from 'node:crypto';

export const MINUTE = 60_000;
export const HOUR = 60 * MINUTE;
export const DAY = 24 * HOUR;

/** How the chances of an event's markets come about; `odds.ts` computes them for any moment. */
export type Odds =
  /** One question, answered yes or no (or by the first or second name). */
  | { kind: 'single'; chance: number }
  /** Several answers of which exactly one comes true. */
  | { kind: 'exclusive'; chances: number[] }
  /** "Above ___" questions over one quantity. */
  | { kind: 'ladder'; centre: number; scale: number; rungs: number[] }
  /** "Above ___" questions over an asset's price at the end. */
  | { kind: 'price'; asset: string; rungs: number[] }
  /** Whether an asset's price reaches the target before the end. */
  | { kind: 'touch'; asset: string; target: number }
  /** The part of the way from `low` to `high` at which an asset's price ends. It is paid out like a chance. */
  | { kind: 'between'; asset: string; low: number; high: number }
  /** In which range an asset's price ends: below, between or above the edges. */
  | { kind: 'ranges'; asset: string; edges: readonly number[] }
  /** Up or down against the price at the start. Some rounds go by the mean price of their last seconds. */
  | { kind: 'round'; asset: string; averagedOver?: number }
  | { kind: 'game'; game: GamePlan };

/** A game from kick-off to final whistle; scores and odds follow from it at any moment. */
export interface GamePlan {
  gameId: string;
  league: string;
  /** The sides, as they stand in their league's list. */
  home: string;
  away: string;
  /** Points over the whole game, or a match that is won by two sets (or maps). */
  scoring: 'points' | 'sets' | 'maps';
  /** What is counted within a set or a map. */
  unit?: PartUnit;
  /** It may end level. */
  canDraw: boolean;
  /** It was called off and waits for its new start. */
  isPostponed?: boolean;
  /** Ended by hand when so much of it was played (0 to 1). */
  endedAfter?: number;
  /** Points that were given by hand, with how much was played by then. */
  extraPoints?: readonly { side: 'home' | 'away'; points: number; after: number }[];
  /** Points that each side is expected to make; for sets, how strong the sides are. */
  expected: readonly [home: number, away: number];
  /** Each market of the event, in its order. */
  lines: readonly GameLine[];
}

export type PartUnit = 'games' | 'kills' | 'rounds';

/** When the first outcome of a game's market comes true. */
export interface GameLine {
  /** The half, set or map whose score counts, from 1. Without it the whole game's. */
  part?: number;
  isWon(home: number, away: number): boolean;
}

/** What an esports market is about, as the backend describes it. */
export interface EsportsPlan {
  scope: { kind: 'series' | 'game' | 'map'; number: number | null };
  family: 'winner' | 'handicap' | 'total';
  line: number | null;
  unit: string;
}

export interface WorldMarket {
  /** The venue's own id. */
  id: string;
  /** Only for HIP-4 markets. */
  outcomeId?: number;
  slug: string;
  question: string;
  groupItemTitle?: string;
  outcomes: readonly [string, string];
  tokenIds: readonly [string, string];
  conditionId: string;
  negRisk: boolean;
  sports?: { marketType: string; line: number | null };
  esports?: EsportsPlan;
  /** Its place among the event's markets. */
  index: number;
  event: WorldEvent;
}

export interface WorldEvent {
  platform: 'polymarket' | 'hyperliquid' | 'kalshi';
  id: string;
  slug: string;
  title: string;
  description: string;
  /** Tag slugs, the display category first. */
  tags: readonly string[];
  variant: 'default' | 'custom' | 'sports';
  startsAt: number;
  /** When the question is decided. */
  endsAt: number;
  volume24h: number;
  liquidity: number;
  /** How nervously its prices move; 1 is usual. */
  nerves: number;
  /** The step of its prices, which is finer near 0 and 1. */
  tick: number;
  odds: Odds;
  markets: WorldMarket[];
  /** How often Hyperliquid asks it anew, as in "1d". */
  period?: string;
  /** A picture other than the one made from its title, such as a coin's or a team's. */
  art?: string;
}

const digest = (text: string) => createHash('sha256').update(text).digest('hex');

const conditionIdFor = (name: string): string => `0x${digest(`condition/${name}`)}`;

/** Outcome tokens are numbers of 256 bits, written out. */
const tokenIdsFor = (name: string): [string, string] => [
  BigInt(`0x${digest(`token/${name}/0`)}`).toString(),
  BigInt(`0x${digest(`token/${name}/1`)}`).toString(),
];

/**
 * Of the venue's markets of version 2. Their condition has 31 bytes, the first of which tells whether only one of several
 * markets may win; a share's id ends with its outcome.
 */
export function newIdsFor(
  name: string,
  negRisk: boolean,
  kind = negRisk ? 2 : 1,
): Pick<WorldMarket, 'conditionId' | 'tokenIds'> {
  const own = digest(`condition/${name}`);
  const condition = `0x0${kind}${own.slice(0, 36)}${'0'.repeat(16)}${own.slice(36, 44)}`;
  return {
    conditionId: `${condition}00`,
    tokenIds: [String(BigInt(`${condition}00`)), String(BigInt(`${condition}01`))],
  };
}

/** The venue moves its markets over to version 2, rounds and games first. */
const isNewMarket = (
  { platform = 'polymarket', odds }: Pick<EventPlan, 'platform' | 'odds'>,
  slug: string,
): boolean =>
  platform === 'polymarket' &&
  (odds.kind === 'game' || odds.kind === 'round') &&
  Number.parseInt(digest(`version/${slug}`).slice(0, 2), 16) < 32;

/** Whether a market is one of version 2: its condition has 31 bytes. */
export const isVersion2 = ({ conditionId }: Pick<WorldMarket, 'conditionId'>): boolean =>
  /^0x0[12].{36}0{16}.{8}00$/.test(conditionId);

/** Whether it is of a kind that the venue may come up with one day. */
export const isOfLaterKind = ({ conditionId }: Pick<WorldMarket, 'conditionId'>): boolean =>
  /^0x0[4-9].{36}0{16}.{8}00$/.test(conditionId);

/** Most markets count in cents, some in halves or quarters of one. */
function tickOf({ platform = 'polymarket' }: Pick<EventPlan, 'platform'>, slug: string): number {
  const place = Number.parseInt(digest(`tick/${slug}`).slice(0, 2), 16);
  return platform === 'polymarket' ? ([0.005, 0.0025][Math.floor(place / 8)] ?? 0.01) : 0.01;
}

export function slugify(text: string): string {
  return text
    .normalize('NFD')
    .replace(/[\u0300-\u036f'’]/g, '')
    .toLowerCase()
    .replace(/[^a-z0-9]+/g, '-')
    .replace(/^-|-$/g, '');
}

export interface MarketPlan {
  question: string;
  groupItemTitle?: string;
  outcomes?: readonly [string, string];
  sports?: { marketType: string; line: number | null };
  esports?: EsportsPlan;
  slug?: string;
}

export type EventPlan = Omit<
  WorldEvent,
  'markets' | 'slug' | 'platform' | 'variant' | 'nerves' | 'tick' | 'liquidity'
> &
  Partial<Pick<WorldEvent, 'slug' | 'platform' | 'variant' | 'nerves' | 'tick' | 'liquidity'>> & {
    markets: readonly MarketPlan[];
    /** Exactly one market of the event pays out. */
    negRisk?: boolean;
  };

export function createEvent({ markets, negRisk = false, ...plan }: EventPlan): WorldEvent {
  const slug = plan.slug ?? slugify(plan.title);
  const event: WorldEvent = {
    platform: 'polymarket',
    variant: 'default',
    nerves: 1,
    tick: tickOf(plan, slug),
    liquidity: Math.round(plan.volume24h * 0.4 + 4000),
    ...plan,
    slug,
    markets: [],
  };
  const isNew = isNewMarket(plan, slug);
  event.markets = markets.map((market, index) => {
    const name = `${slug}/${index}`;
    return {
      ...market,
      outcomes: market.outcomes ?? ['Yes', 'No'],
      id: `${event.id}${String(index).padStart(2, '0')}`,
      slug:
        market.slug ??
        (markets.length === 1 ? slug : `${slug}-${slugify(market.groupItemTitle ?? market.question)}`),
      ...(isNew
        ? newIdsFor(name, negRisk)
        : { tokenIds: tokenIdsFor(name), conditionId: conditionIdFor(name) }),
      negRisk,
      index,
      event,
    };
  });
  return event;
}
