import * as v from 'valibot';
import { maybe } from '@/core/schemas';

/** An unreadable entry stays in the list as an empty one: a market's position is its asset id. */
const positional = <Schema extends v.GenericSchema<unknown, object>>(entry: Schema) =>
  v.fallback(v.array(v.fallback(entry, {} as v.InferOutput<Schema>)), []);

const AssetInfo = v.looseObject({
  name: maybe(v.string()),
  szDecimals: maybe(v.number()),
  maxLeverage: maybe(v.number()),
  marginTableId: maybe(v.number()),
  isDelisted: maybe(v.boolean()),
  onlyIsolated: maybe(v.boolean()),
});
const AssetContext = v.record(v.string(), v.unknown());
const MarginTable = v.looseObject({
  description: maybe(v.string()),
  marginTiers: maybe(v.array(v.looseObject({ lowerBound: v.string(), maxLeverage: v.number() }))),
});
const MarginTableEntry = v.tuple([v.number(), MarginTable]);

const Meta = v.fallback(
  v.object({
    universe: positional(AssetInfo),
    assetCtxs: positional(AssetContext),
    marginTables: v.fallback(v.array(maybe(MarginTableEntry)), []),
  }),
  { universe: [], assetCtxs: [], marginTables: [] },
);
const SwapAnswer = v.object({ swap: v.looseObject({ universe: v.array(v.unknown()) }) });

type MarginTable = v.InferOutput<typeof MarginTable>;

export interface PerpSwapSegments {
  universe: v.InferOutput<typeof AssetInfo>[];
  /** Position i belongs to entry i of the universe. */
  contexts: v.InferOutput<typeof AssetContext>[];
  marginTables: Map<number, MarginTable>;
}

export interface PerpMarket {
  /** As the exchange spells it. */
  symbol: string;
  name: string;
  /** The market's position in the universe of its dex. */
  assetId: number;
  maxLeverage?: number;
  markPrice?: number;
  openInterest?: number;
  dayVolumeUsd?: number;
  fundingRate?: number;
  sizeDecimals?: number;
  marginTableId?: number;
  marginTableDescription?: string;
  marginTiers?: MarginTable['marginTiers'];
  isDelisted?: boolean;
  onlyIsolated?: boolean;
  prevDayPrice?: number;
  rawInfo: PerpSwapSegments['universe'][number];
  rawContext: PerpSwapSegments['contexts'][number];
}

/** Reads market metadata that comes as a pair of meta and contexts, as one record, or as that record under `swap`. */
export function extractSwapSegments(answer: unknown): PerpSwapSegments {
  const isPair = Array.isArray(answer) && answer.length >= 2;
  const meta = v.parse(Meta, isPair ? answer[0] : v.is(SwapAnswer, answer) ? answer.swap : answer);
  return {
    universe: meta.universe,
    contexts: isPair ? v.parse(positional(AssetContext), answer[1]) : meta.assetCtxs,
    marginTables: new Map(meta.marginTables.filter((entry) => entry !== undefined)),
  };
}

export function derivePerpMarkets({ universe, contexts, marginTables }: PerpSwapSegments): PerpMarket[] {
  return universe.map((info, assetId) => {
    const context = contexts[assetId] ?? {};
    const symbol = info.name ?? `MARKET_${assetId}`;
    const marginTable = info.marginTableId ? marginTables.get(info.marginTableId) : undefined;
    return {
      symbol,
      name: symbol,
      assetId,
      maxLeverage: info.maxLeverage,
      markPrice: readLeadingNumber(context.markPx ?? context.midPx ?? context.oraclePx),
      openInterest: readLeadingNumber(context.openInterest ?? context.open_interest),
      dayVolumeUsd: readLeadingNumber(context.dayNtlVlm ?? context.day_ntl_vlm),
      fundingRate: readLeadingNumber(context.funding ?? context.fundingRate),
      sizeDecimals: info.szDecimals,
      marginTableId: info.marginTableId,
      marginTableDescription: marginTable?.description,
      marginTiers: marginTable?.marginTiers,
      isDelisted: info.isDelisted,
      onlyIsolated: info.onlyIsolated,
      prevDayPrice: readLeadingNumber(context.prevDayPx ?? context.prev_day_px),
      rawInfo: info,
      rawContext: context,
    };
  });
}

/** Letter case does not matter. */
export function findPerpMarketBySymbol(symbol: string, answer: unknown): PerpMarket | undefined {
  const wanted = symbol.trim().toUpperCase();
  return derivePerpMarkets(extractSwapSegments(answer)).find(
    (market) => market.symbol.toUpperCase() === wanted,
  );
}

function readLeadingNumber(value: unknown): number | undefined {
  const number = Number.parseFloat(String(value));
  return Number.isFinite(number) ? number : undefined;
}
