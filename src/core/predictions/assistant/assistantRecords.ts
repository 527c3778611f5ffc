import * as v from 'valibot';
import {
  anyItems,
  DateText,
  FilledText,
  IdText,
  KnownFigure,
  orNull,
  plainObject,
  validItems,
} from '@/core/schemas';

/**
 * What an answer brings beside its text: cards ("artifacts") and sources ("citations"). Fields that name a thing or lead
 * to an order are read strictly. What only describes, a price among it, is unknown when it can't be read.
 */

const text = (longest: number) => v.pipe(FilledText, v.maxLength(longest));
const Id = v.pipe(IdText, v.maxLength(512));
const Moment = v.pipe(FilledText, v.maxLength(64), DateText);
const Price = v.pipe(KnownFigure, v.minValue(0), v.maxValue(1));
const Whole = v.pipe(KnownFigure, v.safeInteger(), v.minValue(0));
const YesOrNo = v.picklist(['YES', 'NO']);

/** Of what only describes: unknown when it is missing, null or something else. */
const ifReadable = <Schema extends v.GenericSchema>(schema: Schema) =>
  v.fallback(v.nullish(schema), undefined);

const OptionalText = ifReadable(v.string());
const OptionalAmount = ifReadable(KnownFigure);
const OptionalPrice = ifReadable(Price);
const OptionalFlag = ifReadable(v.boolean());

/** How every card begins. */
const card = <Kind extends string>(kind: Kind) => ({
  /** Names the card within its message. */
  id: Id,
  kind: v.literal(kind),
  /** When the data was read; freshness counts from here. */
  observedAt: Moment,
});

const OutcomeSchema = v.object({
  label: text(240),
  price: OptionalPrice,
  /** 0 is Yes and 1 is No in a market with two outcomes. */
  outcomeIndex: v.nullish(Whole),
  conditionId: v.nullish(Id),
  outcomeTokenId: v.nullish(Id),
  comboPositionId: v.nullish(Id),
  comboSide: v.nullish(YesOrNo),
  comboCatalogRevision: v.nullish(Id),
  comboCheckedAt: v.nullish(Moment),
});
export type AssistantOutcome = v.InferOutput<typeof OutcomeSchema>;

const MarketSchema = v.object({
  ...card('market'),
  platform: text(32),
  unifiedMarketId: Id,
  title: text(500),
  /** Only "open" markets can be traded. */
  status: text(64),
  slug: ifReadable(Id),
  conditionId: v.nullish(Id),
  eventId: ifReadable(Id),
  imageUrl: ifReadable(text(2048)),
  acceptingOrders: OptionalFlag,
  endDate: ifReadable(Moment),
  /** Dollars, as are `volume24h` and `liquidity`. */
  volume: OptionalAmount,
  volume24h: OptionalAmount,
  liquidity: OptionalAmount,
  bestBid: OptionalPrice,
  bestAsk: OptionalPrice,
  spread: OptionalPrice,
  feeRateBps: OptionalAmount,
  feeRateParameterBps: OptionalAmount,
  feeStatus: ifReadable(v.literal('requires_live_execution_preview')),
  /** How the market is decided, in words. */
  resolution: ifReadable(text(4000)),
  resolutionSourceUrl: ifReadable(text(2048)),
  /** Counted before any of them is read. */
  outcomes: v.pipe(v.array(v.unknown()), v.maxLength(32), v.array(OutcomeSchema)),
});
export type AssistantMarketArtifact = v.InferOutput<typeof MarketSchema>;

const EventSchema = v.object({
  ...card('event'),
  platform: text(32),
  unifiedEventId: Id,
  eventId: OptionalText,
  slug: OptionalText,
  title: text(500),
  imageUrl: OptionalText,
  volume24h: OptionalAmount,
  liquidity: OptionalAmount,
  markets: validItems(MarketSchema),
  /** How much of the event the card covers. A count may be anything; whoever shows it looks first. */
  openMarketCount: OptionalAmount,
  marketCount: OptionalAmount,
  snapshotMarketCount: OptionalAmount,
  coveredMarketCount: OptionalAmount,
  displayedMarketCount: OptionalAmount,
  /** "partial" or "complete". */
  marketCoverage: OptionalText,
  partial: OptionalFlag,
  snapshotCatalogPartial: OptionalFlag,
  hasMoreMarkets: OptionalFlag,
  coverageNote: OptionalText,
});
export type AssistantEventArtifact = v.InferOutput<typeof EventSchema>;

const Score = v.union([v.string(), KnownFigure]);

const SportsGameSchema = v.object({
  ...card('sports_game'),
  gameId: Id,
  slug: OptionalText,
  title: text(500),
  league: OptionalText,
  period: OptionalText,
  status: OptionalText,
  score: ifReadable(v.object({ home: Score, away: Score })),
  markets: validItems(MarketSchema),
});
export type AssistantSportsGameArtifact = v.InferOutput<typeof SportsGameSchema>;

const UpDownRoundSchema = v.object({
  ...card('up_down_round'),
  slug: Id,
  asset: text(240),
  timeframe: text(240),
  lifecycle: text(240),
  tradable: v.boolean(),
  tradableReason: OptionalText,
  upPrice: OptionalPrice,
  downPrice: OptionalPrice,
  /** Dollars for the asset, as is `finalPrice`. */
  targetPrice: OptionalAmount,
  finalPrice: OptionalAmount,
  outcome: OptionalText,
  resolutionSource: OptionalText,
});
export type AssistantUpDownRoundArtifact = v.InferOutput<typeof UpDownRoundSchema>;

/** What a position or an order is in. */
const tradedOutcome = {
  platform: text(32),
  conditionId: OptionalText,
  outcomeTokenId: OptionalText,
  title: text(500),
  outcome: OptionalText,
  imageUrl: OptionalText,
};

const PositionSchema = v.object({
  ...card('position'),
  positionId: Id,
  ...tradedOutcome,
  shares: OptionalAmount,
  averagePrice: OptionalAmount,
  currentPrice: OptionalPrice,
  currentValue: OptionalAmount,
  cashPnl: OptionalAmount,
  redeemable: OptionalFlag,
  /** "OPEN", "RESOLVED" or "CLAIMABLE". */
  state: OptionalText,
});
export type AssistantPositionArtifact = v.InferOutput<typeof PositionSchema>;

/** The market of a Combo's leg, held or drafted. */
const legMarket = {
  conditionId: Id,
  marketTitle: text(500),
  eventTitle: ifReadable(text(500)),
  imageUrl: ifReadable(text(2048)),
};

const ComboPositionLegSchema = v.object({
  legPositionId: Id,
  outcomeIndex: ifReadable(Whole),
  outcome: text(240),
  status: ifReadable(text(64)),
  currentPrice: OptionalPrice,
  ...legMarket,
});
export type AssistantComboPositionLeg = v.InferOutput<typeof ComboPositionLegSchema>;

const ComboPositionSchema = v.object({
  ...card('combo_position'),
  comboPositionId: Id,
  comboConditionId: Id,
  title: text(500),
  shares: OptionalAmount,
  currentValue: OptionalAmount,
  cashPnl: OptionalAmount,
  /** It can be managed without them, too. */
  legs: anyItems(ComboPositionLegSchema),
});
export type AssistantComboPositionArtifact = v.InferOutput<typeof ComboPositionSchema>;

const OrderSchema = v.object({
  ...card('order'),
  orderId: Id,
  ...tradedOutcome,
  side: text(64),
  status: text(64),
  price: OptionalPrice,
  matchedShares: OptionalAmount,
  originalShares: OptionalAmount,
});
export type AssistantOrderArtifact = v.InferOutput<typeof OrderSchema>;

const PortfolioSchema = v.object({
  ...card('portfolio'),
  totalValue: OptionalAmount,
  openPnl: OptionalAmount,
  availableCash: OptionalAmount,
  /** Some accounts could not be read. */
  partial: OptionalFlag,
  positions: validItems(
    v.object({
      id: Id,
      /** "position" or "combo_position". */
      kind: v.string(),
      title: text(500),
      outcome: OptionalText,
      shares: OptionalAmount,
      currentValue: OptionalAmount,
      legsTotal: OptionalAmount,
    }),
  ),
});
export type AssistantPortfolioArtifact = v.InferOutput<typeof PortfolioSchema>;

const ComparisonSchema = v.object({
  ...card('comparison'),
  title: text(500),
  /** Each is the `id` or the `unifiedMarketId` of a market card in the same message. */
  marketIds: v.array(v.string()),
  rows: validItems(
    v.object({
      label: text(240),
      /** One for each market; null when unknown. */
      values: v.array(orNull(v.union([v.string(), KnownFigure, v.boolean()]))),
    }),
  ),
});
export type AssistantComparisonArtifact = v.InferOutput<typeof ComparisonSchema>;

const ComboLegSchema = v.object({
  unifiedMarketId: Id,
  slug: ifReadable(Id),
  normalOrderTokenId: Id,
  comboPositionId: Id,
  comboSide: YesOrNo,
  outcomeIndex: Whole,
  outcomeLabel: text(240),
  ...legMarket,
  indicativePrice: OptionalPrice,
  catalogRevision: Id,
  checkedAt: ifReadable(Moment),
});
export type AssistantComboLeg = v.InferOutput<typeof ComboLegSchema>;

const ComboSelectionSchema = v.object({
  unifiedMarketId: Id,
  outcomeIndex: Whole,
  outcomeLabel: OptionalText,
  marketTitle: OptionalText,
});
export type AssistantComboSelection = v.InferOutput<typeof ComboSelectionSchema>;

const DraftPayloadSchema = plainObject({
  platform: OptionalText,
  slug: OptionalText,
  unifiedMarketId: v.nullish(v.string()),
  conditionId: v.nullish(v.string()),
  /** The token of the drafted outcome. */
  outcomeTokenId: v.nullish(v.string()),
  oppositeOutcomeTokenId: v.nullish(v.string()),
  outcomeIndex: v.nullish(Whole),
  eventTitle: OptionalText,
  imageUrl: OptionalText,
  /** Only "BUY" can be opened. */
  side: v.nullish(v.string()),
  outcomeSide: v.nullish(YesOrNo),
  /** A decimal text. */
  amount: v.nullish(v.string()),
  sizeUnit: v.nullish(v.picklist(['VALUE', 'SHARES'])),
  orderStrategy: v.nullish(v.picklist(['MARKET', 'LIMIT'])),
  limitPrice: v.nullish(Price),
  /** Of the drafted outcome. */
  indicativePrice: OptionalPrice,
  acceptingOrders: OptionalFlag,
  readiness: v.nullish(v.picklist(['ready', 'needs_input', 'unavailable'])),
  unavailableCode: OptionalText,
  missingFields: ifReadable(v.array(v.string())),
  comboLegs: v.nullish(v.array(ComboLegSchema)),
  comboSelections: v.nullish(v.array(ComboSelectionSchema)),
});
export type AssistantDraftPayload = v.InferOutput<typeof DraftPayloadSchema>;

const ActionDraftSchema = v.object({
  ...card('action_draft'),
  /**
   * "review_prediction_trade", "review_combo", "review_prediction_funding", "open_position", "open_order" or
   * "review_claim". Any other opens the market.
   */
  action: text(64),
  title: text(500),
  expiresAt: Moment,
  payload: DraftPayloadSchema,
});
export type AssistantActionDraftArtifact = v.InferOutput<typeof ActionDraftSchema>;

export const AssistantArtifactSchema = v.variant('kind', [
  MarketSchema,
  EventSchema,
  SportsGameSchema,
  UpDownRoundSchema,
  PositionSchema,
  ComboPositionSchema,
  OrderSchema,
  PortfolioSchema,
  ComparisonSchema,
  ActionDraftSchema,
]);
export type AssistantArtifact = v.InferOutput<typeof AssistantArtifactSchema>;

export const AssistantCitationSchema = v.object({
  id: Id,
  kind: v.picklist(['nuvra_live_data', 'product_documentation', 'external_web', 'resolution_source']),
  title: text(500),
  observedAt: Moment,
  url: ifReadable(text(2048)),
  publisher: ifReadable(text(240)),
  publishedAt: ifReadable(Moment),
  /** The card that this source backs. */
  artifactId: ifReadable(Id),
});
export type AssistantCitation = v.InferOutput<typeof AssistantCitationSchema>;
