import * as v from 'valibot';
import { AnyText, anyItems, Flag, IdText, KnownFigure, maybe, orNull, validValues } from '@/core/schemas';
import { serverNow } from '@/core/serverClock';

/**
 * One record shape for every prediction event the app lists, opens or trades, whatever its venue.
 * Ids are the platform key, a colon and the venue's own id ("polymarket:512033").
 */

/** Venues whose events the app shows. Records may name others ("kalshi"); lists and search drop those. */
export type PredictionPlatform = 'polymarket' | 'hyperliquid';

/** The backend sends prices and amounts as numbers or as decimal texts. */
export type NumberLike = number | string;

/** A price or an amount. What is no number is unknown, not 0. */
const FigureOrNull = orNull(KnownFigure);
const TextOrNull = orNull(v.string());
const AnyId = v.fallback(IdText, '');
const MaybeFlag = maybe(v.boolean());

const PlatformIds = v.object({
  platform: AnyText,
  /** The venue's own id of the event or market. */
  platformId: AnyId,
  /** Further venue references: `slug`, `gameId` (sports) and `outcomeId` (HIP-4). */
  refs: v.fallback(validValues(IdText), {}),
});

const NO_PLATFORM_IDS = { platform: '', platformId: '', refs: {} };

const ComboPositionId = v.pipe(
  v.string(),
  v.check((id) => id.trim() !== ''),
);
const Checked = { revision: v.string(), checkedAt: v.string() };

/** Whether a market can be a leg of a combo. */
export const ComboEligibility = v.variant('state', [
  v.object({
    state: v.literal('eligible'),
    /** The combo position of YES, then of NO. */
    comboPositionIds: v.strictTuple([ComboPositionId, ComboPositionId]),
    catalogStatus: v.picklist(['fresh', 'stale']),
    ...Checked,
  }),
  v.object({ state: v.literal('ineligible'), catalogStatus: v.literal('fresh'), ...Checked }),
  v.object({
    state: v.literal('unknown'),
    catalogStatus: v.picklist(['stale', 'warming', 'unavailable']),
  }),
]);

const UnifiedOutcome = v.object({
  name: v.string(),
  /** Probability, 0 to 1. */
  price: FigureOrNull,
  /** The tradeable token: a Polymarket outcome token id, or a HIP-4 side coin ("#50"). */
  tokenId: AnyText,
  status: TextOrNull,
});

/** The venue's own fields, which a record carries only sometimes. An absent one says nothing. */
const VenueFlags = { closed: MaybeFlag, active: MaybeFlag };

const UnifiedMarket = v.object({
  id: IdText,
  platform: AnyText,
  platformIds: v.fallback(PlatformIds, NO_PLATFORM_IDS),
  eventId: AnyId,
  slug: AnyText,
  question: AnyText,
  description: TextOrNull,
  imageUrl: TextOrNull,
  /** In venue order; for yes/no markets YES first, NO second. Orders name an outcome by its place: none may be missing. */
  outcomes: v.pipe(
    v.array(UnifiedOutcome),
    v.transform((outcomes) => outcomes.map((outcome, index) => ({ index, ...outcome }))),
  ),
  /** "open" while orders are accepted; every other value reads as not open. */
  status: AnyText,
  tradingActive: Flag,
  isNegRisk: Flag,
  isYieldBearing: Flag,
  /** Book of the first outcome, 0 to 1. */
  bestBid: FigureOrNull,
  bestAsk: FigureOrNull,
  lastPrice: FigureOrNull,
  spread: FigureOrNull,
  liquidity: FigureOrNull,
  volume: FigureOrNull,
  volume24h: FigureOrNull,
  chain: v.object({ chainId: FigureOrNull, chainName: AnyText, currency: AnyText, conditionId: AnyText }),
  decimalPrecision: FigureOrNull,
  feeRateBps: FigureOrNull,
  sportsData: orNull(v.object({ marketType: AnyText, line: maybe(v.nullable(KnownFigure)) })),
  /** Short label of this market inside an event with several. */
  groupItemTitle: maybe(v.string()),
  oneDayPriceChange: maybe(KnownFigure),
  /** Present when the list or event was asked for with combos. */
  comboEligibility: maybe(ComboEligibility),
  createdAt: AnyText,
  endDate: TextOrNull,
  resolvedAt: TextOrNull,
  ...VenueFlags,
  archived: MaybeFlag,
  acceptingOrders: MaybeFlag,
  enableOrderBook: MaybeFlag,
  umaResolutionStatus: maybe(v.string()),
});

type MarketRecord = v.InferOutput<typeof UnifiedMarket>;

const EventRecord = v.object({
  id: IdText,
  slug: AnyText,
  /** Absent on old records, which are Polymarket's. */
  platform: maybe(v.string()),
  platformIds: v.fallback(PlatformIds, NO_PLATFORM_IDS),
  parentEventId: orNull(IdText),
  title: AnyText,
  question: maybe(v.string()),
  description: TextOrNull,
  imageUrl: TextOrNull,
  category: TextOrNull,
  /** The first non-empty one is the display category. */
  tags: anyItems(v.string()),
  /** "default", "custom" and "sports"; venues may send others. */
  variant: AnyText,
  /** For "sports". */
  variantData: orNull(v.looseObject({ gameId: maybe(v.union([v.string(), v.number()])) })),
  /** "active" while the event trades; every other value reads as no longer open. */
  status: AnyText,
  startDate: TextOrNull,
  endDate: TextOrNull,
  liquidity: FigureOrNull,
  volume: FigureOrNull,
  volume24h: FigureOrNull,
  markets: anyItems(UnifiedMarket),
  marketCount: FigureOrNull,
  live: MaybeFlag,
  /** Its end had passed when it was read, and it was listed all the same: some trade on. */
  outlivesEnd: MaybeFlag,
  ...VenueFlags,
});

/**
 * "Maren Oduya", for an answer that the venue has not named: where its question reads as those of the others do, this
 * is what stands there in the place of their names.
 */
function nameAnswer({ question }: MarketRecord, markets: readonly MarketRecord[]): string | undefined {
  for (const { groupItemTitle: title, question: other } of markets) {
    const start = title ? other.indexOf(title) : -1;
    if (!title || start < 0) continue;
    const [before, after] = [other.slice(0, start), other.slice(start + title.length)];
    const isAlike = question.startsWith(before) && question.endsWith(after);
    const name = isAlike ? question.slice(before.length, question.length - after.length) : '';
    if (name && before + after) return name;
  }
  return undefined;
}

/** The venue's id and the slug lead to the event's page and its bookmark. Both follow from its own id. */
function complete(event: v.InferOutput<typeof EventRecord>) {
  const { id, title, markets, platformIds } = event;
  const platformId = platformIds.platformId || id.slice(id.indexOf(':') + 1);
  return {
    ...event,
    markets: markets.map((market) =>
      market.groupItemTitle === undefined
        ? { ...market, groupItemTitle: nameAnswer(market, markets) }
        : market,
    ),
    title: title || (markets.length === 1 && markets[0]?.question) || '',
    slug: event.slug || platformId,
    platformIds: { ...platformIds, platformId },
  };
}

/** An event as services send it and as the device keeps it. A market that can't be used takes no other with it. */
export const UnifiedEventRecord = v.pipe(
  EventRecord,
  v.transform(complete),
  // Nobody can bet on what has no name.
  v.check(({ title }) => title !== ''),
);

/** An event in an answer that has just come. */
export const FreshEventRecord = v.pipe(
  UnifiedEventRecord,
  v.transform((event) => {
    const ends = event.endDate ? [event.endDate] : event.markets.map(({ endDate }) => endDate);
    const isPast = ends.some((end) => Date.parse(end ?? '') <= serverNow());
    return isPast ? { ...event, outlivesEnd: true } : event;
  }),
);

export interface UnifiedEvent extends v.InferOutput<typeof EventRecord> {
  /** Only on events built from the HIP-4 catalogue: the catalogue event they came from. */
  hip4Event?: object;
  /** Only on events built from the HIP-4 catalogue: a second artwork candidate. */
  imageFallbackUrl?: string;
}
export type UnifiedMarket = v.InferOutput<typeof UnifiedMarket>;
export type UnifiedOutcome = UnifiedMarket['outcomes'][number];
export type ComboEligibility = v.InferOutput<typeof ComboEligibility>;
