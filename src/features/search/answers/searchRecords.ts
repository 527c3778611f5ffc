import * as v from 'valibot';
import {
  AnyText,
  Figure,
  FigureOrZero,
  FilledText,
  Flag,
  IdText,
  KnownFigure,
  maybe,
  orNull,
  plainObject,
  validItems,
} from '@/core/schemas';
import { withOwnTokens } from './ownTokens';

/**
 * What the backend's search answers. The app's own rows are made of the same records, so that both can stand in one
 * list. One damaged row, facet or outcome must not cost the others, and a field that is only shown may be missing.
 */

const text = maybe(v.string());
const optionalId = maybe(IdText);

const KnownAction = v.variant('type', [
  v.object({ type: v.literal('open_prediction'), platform: text, slug: IdText }),
  v.object({ type: v.literal('open_up_or_down'), slug: IdText }),
  v.object({ type: v.literal('open_sports_game'), gameId: IdText }),
  v.object({ type: v.literal('open_sports_league'), leagueId: IdText }),
  v.object({ type: v.literal('open_trader'), address: IdText }),
  v.object({ type: v.literal('apply_filter'), filter: v.record(v.string(), v.unknown()) }),
]);

/** What opening a row does. An action that this version doesn't know opens nothing. */
export const SearchAction = v.fallback(v.union([KnownAction, v.object({ type: v.literal('unknown') })]), {
  type: 'unknown',
});

const ComboSide = maybe(v.picklist(['YES', 'NO']));

const QuickOutcome = v.object({
  id: IdText,
  label: FilledText,
  /** Chances from 0 to 1. */
  probability: Figure,
  price: Figure,
  /** The token that this very outcome is bought by, and its opposite. */
  tokenId: optionalId,
  noTokenId: optionalId,
  marketId: optionalId,
  conditionId: optionalId,
  comboPositionId: text,
  comboSide: ComboSide,
  comboOppositePositionId: text,
  comboOppositeSide: ComboSide,
  comboCatalogRevision: text,
  comboCatalogCheckedAt: text,
  comboCheckedAt: text,
});

const UpOrDown = v.object({
  asset: AnyText,
  assetName: AnyText,
  timeframe: AnyText,
  currentPrice: orNull(KnownFigure),
  /** The price that the round opened with. */
  targetPrice: orNull(KnownFigure),
  priceDelta: orNull(KnownFigure),
  upProbability: Figure,
  downProbability: Figure,
  /** In seconds. */
  candleEndTime: KnownFigure,
});

const Result = v.object({
  id: IdText,
  type: FilledText,
  title: FilledText,
  subtitle: text,
  imageUrl: text,
  badge: text,
  platform: text,
  score: FigureOrZero,
  volume24h: Figure,
  liquidity: Figure,
  status: text,
  /** Why the row is there: "held", "watchlist" or "live". */
  reason: text,
  upOrDown: maybe(UpOrDown),
  quickOutcomes: maybe(v.pipe(validItems(QuickOutcome), v.transform(withOwnTokens))),
  action: SearchAction,
});

const Suggestion = v.object({ type: v.string(), label: FilledText, value: v.string() });
const Facet = v.object({ slug: FilledText, label: FilledText, count: Figure });

const facets = v.fallback(validItems(Facet), []);
const slugs = v.fallback(validItems(FilledText), []);

/** The properties by which a search can be narrowed. */
export const FACET_KEYS = ['platforms', 'sports', 'leagues', 'marketTypes', 'statuses'] as const;
export type FacetKey = (typeof FACET_KEYS)[number];

const FacetCounts = v.object({
  scopes: facets,
  platforms: facets,
  sports: facets,
  leagues: facets,
  marketTypes: facets,
  statuses: facets,
});
export const NO_FACETS: v.InferOutput<typeof FacetCounts> = {
  scopes: [],
  platforms: [],
  sports: [],
  leagues: [],
  marketTypes: [],
  statuses: [],
};

const AppliedIntent = v.object({
  originalQuery: v.fallback(v.string(), ''),
  normalizedQuery: v.fallback(v.string(), ''),
  detectedEntities: v.fallback(v.array(v.unknown()), []),
  detectedFilters: v.object({
    platforms: slugs,
    sports: slugs,
    leagues: slugs,
    marketTypes: slugs,
    statuses: slugs,
  }),
  confidence: FigureOrZero,
});
export const noIntent = (query: string): v.InferOutput<typeof AppliedIntent> => ({
  originalQuery: query,
  normalizedQuery: '',
  detectedEntities: [],
  detectedFilters: { platforms: [], sports: [], leagues: [], marketTypes: [], statuses: [] },
  confidence: 0,
});

/** What the answer doesn't repeat of its question is taken from there. */
const ServerAnswer = v.pipe(
  v.object({
    success: v.boolean(),
    query: text,
    appliedIntent: v.fallback(AppliedIntent, noIntent('')),
    suggestions: v.fallback(validItems(Suggestion), []),
    facetCounts: v.fallback(FacetCounts, NO_FACETS),
    data: validItems(Result),
    pagination: v.fallback(plainObject({ total: Figure, limit: Figure, offset: Figure, hasMore: Flag }), {
      hasMore: false,
    }),
    meta: maybe(v.object({ state: text, partial: v.fallback(v.boolean(), false) })),
  }),
  // No rows because of a fault must never read as "nothing found".
  v.check(({ success, meta }) => success || meta?.state === 'unavailable', 'The search did not succeed'),
);

interface Asked {
  query: string;
  limit: number;
  offset: number;
}

export function readSearchAnswer(body: unknown, { query, limit, offset }: Asked) {
  const answer = v.parse(ServerAnswer, body);
  const { pagination } = answer;
  return {
    ...answer,
    /** The query that was answered. */
    query: answer.query ?? query,
    pagination: {
      total: pagination.total ?? answer.data.length,
      limit: pagination.limit ?? limit,
      offset: pagination.offset ?? offset,
      hasMore: pagination.hasMore,
    },
  };
}

export type PredictionSmartSearchAction = v.InferOutput<typeof SearchAction>;
export type QuickOutcome = v.InferOutput<typeof QuickOutcome>;
export type PredictionSmartSearchResult = v.InferOutput<typeof Result>;
export type SearchSuggestion = v.InferOutput<typeof Suggestion>;
export type SearchFacet = v.InferOutput<typeof Facet>;
export type PredictionSmartSearchResponse = ReturnType<typeof readSearchAnswer>;

/** A row is one row wherever lists meet. */
export const keyOfResult = ({ type, id }: { type: string; id: string }): string => `${type}:${id}`;

/** The rows of all lists in their order, each once. */
export function mergeResults<Row extends { type: string; id: string }>(
  ...lists: readonly (readonly Row[])[]
): Row[] {
  const rows = new Map<string, Row>();
  for (const row of lists.flat()) if (!rows.has(keyOfResult(row))) rows.set(keyOfResult(row), row);
  return [...rows.values()];
}
