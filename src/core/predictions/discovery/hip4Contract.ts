import { isRecord, type UnknownRecord } from '@/core/records';

/**
 * The HIP-4 outcome catalogue as the backend serves it. Every identifier is derived again from the outcome
 * number, so an answer whose identifiers disagree with each other never reaches a screen.
 */

const HIP4_INTERVALS = [
  '1m',
  '3m',
  '5m',
  '15m',
  '30m',
  '1h',
  '2h',
  '4h',
  '8h',
  '12h',
  '1d',
  '3d',
  '1w',
  '1M',
] as const;
export type Hip4Interval = (typeof HIP4_INTERVALS)[number];
export type Hip4SideName = 'YES' | 'NO';

export interface Hip4SourceMeta {
  source: 'HYPERLIQUID_INFO';
  observedAt: string;
  cacheState: 'fresh' | 'stale' | 'live';
  revision: string | null;
  network: 'mainnet';
}

export type Hip4Container =
  | { kind: 'standalone' }
  | {
      kind: 'question_child';
      questionId: number;
      questionState: 'active' | 'settled';
      selectionIndex: number | null;
    };

interface Hip4PriceRule {
  underlying: string;
  deadline: string | null;
  twapSeconds: number | null;
  priceDescription: string | null;
}

export type Hip4Payoff = { source: 'legacy' | 'template' | 'provider' } & (
  | { kind: 'custom' }
  | { kind: 'categorical'; selectionLabel: string }
  | ({ kind: 'binary_at_time'; threshold: string; period: string | null } & Hip4PriceRule)
  | ({ kind: 'binary_touch'; target: string } & Hip4PriceRule)
  | ({ kind: 'scalar'; low: string; high: string } & Hip4PriceRule)
);

export interface Hip4SideDto {
  side: Hip4SideName;
  sideIndex: 0 | 1;
  label: string;
  encoding: string;
  coin: string;
  tokenName: string;
  assetId: string;
  markPrice: string | null;
  volume24h: string | null;
}

export interface Hip4MarketDto {
  id: string;
  providerMarketId: string;
  platform: 'hyperliquid';
  outcomeId: number;
  eventId: string;
  container: Hip4Container;
  title: string;
  description: string;
  payoff: Hip4Payoff;
  template: {
    id: string;
    role: 'standalone' | 'question' | 'question_child';
    fields: Record<string, string>;
  } | null;
  quoteToken: string;
  venue: string | null;
  feeScale: string | null;
  deployerFeeScale: string | null;
  deployer: string | null;
  status: 'open' | 'settled';
  endTime: string | null;
  volume24h: string | null;
  sides: [Hip4SideDto, Hip4SideDto];
  settlement: {
    state: 'open' | 'settled';
    fraction: string | null;
    yesPayout: string | null;
    noPayout: string | null;
    details: string | null;
  };
}

export interface Hip4EventDto {
  id: string;
  providerEventId: string;
  platform: 'hyperliquid';
  containerKind: 'standalone' | 'question';
  title: string;
  description: string;
  status: 'open' | 'partially_settled' | 'settled';
  endTime: string | null;
  volume24h: string | null;
  fallbackOutcomeId: number | null;
  settledOutcomeIds: number[];
  marketIds: string[];
  markets: Hip4MarketDto[];
}

export interface Hip4BookLevel {
  price: string;
  size: string;
  orderCount: number;
}

interface Hip4SideOrderbook {
  side: Hip4SideName;
  coin: string;
  assetId: string;
  state: 'complete' | 'empty' | 'unavailable';
  bids: Hip4BookLevel[];
  asks: Hip4BookLevel[];
  observedAt: string | null;
  errorCode: string | null;
}

export interface Hip4OrderbookDto {
  version: 'hip4-orderbook-v1';
  marketId: string;
  outcomeId: number;
  state: 'complete' | 'partial' | 'unavailable';
  sides: [Hip4SideOrderbook, Hip4SideOrderbook];
}

interface Hip4Candle {
  openTime: number;
  closeTime: number;
  open: string;
  close: string;
  high: string;
  low: string;
  volume: string;
  tradeCount: number;
}

export interface Hip4HistoryDto {
  version: 'hip4-history-v1';
  marketId: string;
  outcomeId: number;
  side: Hip4SideName;
  coin: string;
  interval: Hip4Interval;
  observedAt: string;
  candles: Hip4Candle[];
}

export interface Hip4Page<Item = Hip4EventDto> {
  version: 'hip4-events-v1';
  data: Item[];
  cursor: string | null;
  hasMore: boolean;
  meta: Hip4SourceMeta;
}

export interface Hip4Envelope<Data> {
  data: Data;
  meta: Hip4SourceMeta;
}

/** The backend answered, but not in a form that can be trusted. */
export class Hip4ContractError extends Error {
  override name = 'Hip4ContractError';
  readonly code = 'HIP4_INVALID_RESPONSE';
  readonly status = 502;
  readonly responseObserved = true;
  readonly retryable = true;
  constructor() {
    super('The backend returned an invalid HIP-4 response.');
  }
}

const ASSET_ID_OFFSET = 100_000_000n;
const DECIMAL = /^(0|[1-9]\d*)(\.\d+)?$/;

const isText = (value: unknown): value is string => typeof value === 'string';
const isFilled = (value: unknown): value is string => isText(value) && value !== '';
const isTextOrNull = (value: unknown) => value === null || isText(value);
const isDecimal = (value: unknown) => isText(value) && DECIMAL.test(value);
const isDecimalOrNull = (value: unknown) => value === null || isDecimal(value);
const isCount = (value: unknown): value is number => Number.isSafeInteger(value) && Number(value) >= 0;
const isCountOrNull = (value: unknown) => value === null || isCount(value);
const isOneOf = (value: unknown, choices: readonly unknown[]) => choices.includes(value);
const isListOf = (value: unknown, isItem: (item: unknown) => boolean): value is unknown[] =>
  Array.isArray(value) && value.every(isItem);

const SIDE_NAMES: readonly [Hip4SideName, Hip4SideName] = ['YES', 'NO'];

/** The names of one side of an outcome. Outcome numbers reach 2^53, so the encoding needs whole arithmetic. */
function sideIdentity(outcomeId: number, sideIndex: 0 | 1) {
  const encoding = BigInt(outcomeId) * 10n + BigInt(sideIndex);
  return {
    encoding: encoding.toString(),
    coin: `#${encoding}`,
    tokenName: `+${encoding}`,
    assetId: (ASSET_ID_OFFSET + encoding).toString(),
  };
}

const marketIdOf = (outcomeId: number) => `hyperliquid:outcome-${outcomeId}`;

function isHip4SourceMeta(value: unknown): value is Hip4SourceMeta {
  return (
    isRecord(value) &&
    value.source === 'HYPERLIQUID_INFO' &&
    isFilled(value.observedAt) &&
    isOneOf(value.cacheState, ['fresh', 'stale', 'live']) &&
    isTextOrNull(value.revision) &&
    value.network === 'mainnet'
  );
}

function isContainer(value: unknown): value is Hip4Container {
  if (!isRecord(value)) return false;
  if (value.kind === 'standalone') return true;
  return (
    value.kind === 'question_child' &&
    isCount(value.questionId) &&
    isOneOf(value.questionState, ['active', 'settled']) &&
    isCountOrNull(value.selectionIndex)
  );
}

function isPriceRule(value: UnknownRecord): boolean {
  return (
    isText(value.underlying) &&
    isTextOrNull(value.deadline) &&
    isCountOrNull(value.twapSeconds) &&
    isTextOrNull(value.priceDescription)
  );
}

function isPayoff(value: unknown): boolean {
  if (!isRecord(value)) return false;
  const from = (...sources: string[]) => isOneOf(value.source, sources);
  switch (value.kind) {
    case 'custom':
      return from('provider', 'template');
    case 'categorical':
      return from('legacy', 'template') && isText(value.selectionLabel);
    case 'binary_at_time':
      return (
        from('legacy', 'template') &&
        isPriceRule(value) &&
        isText(value.threshold) &&
        isTextOrNull(value.period)
      );
    case 'binary_touch':
      return from('template') && isPriceRule(value) && isText(value.target);
    case 'scalar':
      return from('template') && isPriceRule(value) && isText(value.low) && isText(value.high);
    default:
      return false;
  }
}

function isTemplate(value: unknown): boolean {
  if (value === null) return true;
  return (
    isRecord(value) &&
    isFilled(value.id) &&
    isOneOf(value.role, ['standalone', 'question', 'question_child']) &&
    isRecord(value.fields) &&
    Object.values(value.fields).every(isText)
  );
}

function isSide(value: unknown, outcomeId: number, sideIndex: 0 | 1): boolean {
  if (!isRecord(value)) return false;
  const identity = sideIdentity(outcomeId, sideIndex);
  return (
    value.side === SIDE_NAMES[sideIndex] &&
    value.sideIndex === sideIndex &&
    isText(value.label) &&
    value.encoding === identity.encoding &&
    value.coin === identity.coin &&
    value.tokenName === identity.tokenName &&
    value.assetId === identity.assetId &&
    isDecimalOrNull(value.markPrice) &&
    isDecimalOrNull(value.volume24h)
  );
}

function isPair(value: unknown, isMember: (member: unknown, index: 0 | 1) => boolean): boolean {
  return Array.isArray(value) && value.length === 2 && isMember(value[0], 0) && isMember(value[1], 1);
}

function isSettlement(value: unknown): boolean {
  return (
    isRecord(value) &&
    isOneOf(value.state, ['open', 'settled']) &&
    isDecimalOrNull(value.fraction) &&
    isDecimalOrNull(value.yesPayout) &&
    isDecimalOrNull(value.noPayout) &&
    isTextOrNull(value.details)
  );
}

export function isHip4MarketDto(value: unknown): value is Hip4MarketDto {
  if (!isRecord(value)) return false;
  const { outcomeId, container } = value;
  if (!isCount(outcomeId) || !isContainer(container)) return false;
  const eventId =
    container.kind === 'standalone' ? marketIdOf(outcomeId) : `hyperliquid:question-${container.questionId}`;
  return (
    value.id === marketIdOf(outcomeId) &&
    value.providerMarketId === `outcome-${outcomeId}` &&
    value.platform === 'hyperliquid' &&
    value.eventId === eventId &&
    isText(value.title) &&
    isText(value.description) &&
    isPayoff(value.payoff) &&
    isTemplate(value.template) &&
    isFilled(value.quoteToken) &&
    [value.venue, value.feeScale, value.deployerFeeScale, value.deployer, value.endTime].every(
      isTextOrNull,
    ) &&
    isOneOf(value.status, ['open', 'settled']) &&
    isDecimalOrNull(value.volume24h) &&
    isPair(value.sides, (side, index) => isSide(side, outcomeId, index)) &&
    isSettlement(value.settlement)
  );
}

export function isHip4EventDto(value: unknown): value is Hip4EventDto {
  return (
    isRecord(value) &&
    isFilled(value.providerEventId) &&
    value.id === `hyperliquid:${value.providerEventId}` &&
    value.platform === 'hyperliquid' &&
    isOneOf(value.containerKind, ['standalone', 'question']) &&
    isText(value.title) &&
    isText(value.description) &&
    isOneOf(value.status, ['open', 'partially_settled', 'settled']) &&
    isTextOrNull(value.endTime) &&
    isDecimalOrNull(value.volume24h) &&
    isCountOrNull(value.fallbackOutcomeId) &&
    isListOf(value.settledOutcomeIds, isCount) &&
    isListOf(value.marketIds, isFilled) &&
    Array.isArray(value.markets) &&
    value.markets.every(isHip4MarketDto) &&
    hasCanonicalEventIdentity(value, value.markets)
  );
}

function hasCanonicalEventIdentity(event: UnknownRecord, markets: Hip4MarketDto[]): boolean {
  const [, kind, digits] = /^(outcome|question)-(\d+)$/.exec(String(event.providerEventId)) ?? [];
  const number = Number(digits);
  if (!isCount(number)) return false;
  if (event.containerKind === 'standalone') {
    const [market] = markets;
    if (kind !== 'outcome' || markets.length !== 1) return false;
    if (market?.container.kind !== 'standalone' || market.outcomeId !== number) return false;
  } else {
    const isChild = ({ container }: Hip4MarketDto) =>
      container.kind === 'question_child' && container.questionId === number;
    if (kind !== 'question' || !markets.every(isChild)) return false;
  }
  const ids = event.marketIds;
  return (
    Array.isArray(ids) &&
    ids.length === markets.length &&
    markets.every((market, index) => ids[index] === market.id && market.eventId === event.id)
  );
}

function isBookLevel(value: unknown): boolean {
  return isRecord(value) && isDecimal(value.price) && isDecimal(value.size) && isCount(value.orderCount);
}

function isSideOrderbook(value: unknown, outcomeId: number, sideIndex: 0 | 1): boolean {
  if (!isRecord(value)) return false;
  const identity = sideIdentity(outcomeId, sideIndex);
  return (
    value.side === SIDE_NAMES[sideIndex] &&
    value.coin === identity.coin &&
    value.assetId === identity.assetId &&
    isOneOf(value.state, ['complete', 'empty', 'unavailable']) &&
    isListOf(value.bids, isBookLevel) &&
    isListOf(value.asks, isBookLevel) &&
    isTextOrNull(value.observedAt) &&
    isTextOrNull(value.errorCode)
  );
}

export function isHip4OrderbookDto(value: unknown): value is Hip4OrderbookDto {
  if (!isRecord(value)) return false;
  const { outcomeId } = value;
  return (
    isCount(outcomeId) &&
    value.version === 'hip4-orderbook-v1' &&
    value.marketId === marketIdOf(outcomeId) &&
    isOneOf(value.state, ['complete', 'partial', 'unavailable']) &&
    isPair(value.sides, (side, index) => isSideOrderbook(side, outcomeId, index))
  );
}

function isCandle(value: unknown): boolean {
  return (
    isRecord(value) &&
    [value.openTime, value.closeTime, value.tradeCount].every(isCount) &&
    [value.open, value.close, value.high, value.low, value.volume].every(isDecimal)
  );
}

export function isHip4HistoryDto(value: unknown): value is Hip4HistoryDto {
  return (
    isRecord(value) &&
    isCount(value.outcomeId) &&
    value.version === 'hip4-history-v1' &&
    value.marketId === marketIdOf(value.outcomeId) &&
    isOneOf(value.side, SIDE_NAMES) &&
    value.coin === sideIdentity(value.outcomeId, value.side === 'YES' ? 0 : 1).coin &&
    isOneOf(value.interval, HIP4_INTERVALS) &&
    isFilled(value.observedAt) &&
    isListOf(value.candles, isCandle)
  );
}

export function isHip4Page<Item>(
  value: unknown,
  isItem: (item: unknown) => item is Item,
): value is Hip4Page<Item> {
  return (
    isRecord(value) &&
    value.version === 'hip4-events-v1' &&
    isListOf(value.data, isItem) &&
    isTextOrNull(value.cursor) &&
    typeof value.hasMore === 'boolean' &&
    isHip4SourceMeta(value.meta)
  );
}

export function isHip4Envelope<Data>(
  value: unknown,
  isData: (data: unknown) => data is Data,
): value is Hip4Envelope<Data> {
  return isRecord(value) && isData(value.data) && isHip4SourceMeta(value.meta);
}
