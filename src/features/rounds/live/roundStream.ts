import * as v from 'valibot';
import type { TransportMessage } from '@/core/realtime/NuvraTransport';
import { isRecord, parseNumeric, readText } from '@/core/records';
import { isChance } from '@/core/rounds/mergeRounds';
import { readUpOrDownMarket, readUpOrDownMarkets, type UpOrDownMarket } from '@/core/rounds/round';
import { serverNow } from '@/core/serverClock';
import { type EmitRoundEvent, MarkPriceUpdate } from './roundEvents';
import { parseMarketResolvedMessage } from './roundResolution';

export const ROUND_MESSAGE_TYPES = [
  'UP_OR_DOWN_UPDATE',
  'CANDLE_UPDATE',
  'MARK_PRICE_UPDATE',
  'MARKET_RESOLVED',
  'UPDOWN_SNAPSHOT',
  'UPDOWN_PRICE',
  'UPDOWN_QUOTE',
  'UPDOWN_ROUND_TRANSITION',
  'UPDOWN_RESOLVED',
  'LIVE_BET',
  'SUBSCRIPTION_CONFIRMED',
] as const;

const BASELINE_RETRY_MS = 1000;
/** The one sequence that runs through all "UPDOWN_" messages of a connection. */
const DELTA_STREAM = 'delta:stream';

/** The best ask is what a share costs. */
export function syncOutcomePricesFromQuotes(round: UpOrDownMarket): UpOrDownMarket {
  const { quotes, upPrice, downPrice } = round;
  const [up, down] = [quotes?.up.bestAsk, quotes?.down.bestAsk];
  const synced = { upPrice: isChance(up) ? up : upPrice, downPrice: isChance(down) ? down : downPrice };
  return synced.upPrice === upPrice && synced.downPrice === downPrice ? round : { ...round, ...synced };
}

/** Turns the server's messages into whole rounds, in the order in which they were sent. */
export class RoundStream {
  readonly #emit: EmitRoundEvent;
  /** Asks for all rounds again; false when nobody can be asked now. */
  readonly #requestBaseline: () => boolean;
  readonly #sequenceTracking = new Map<string, number>();
  readonly #seededMarkets = new Map<string, UpOrDownMarket>();
  /** The latest state of each round, to which the changes apply. */
  #compactMarkets = new Map<string, UpOrDownMarket>();
  #lastBaselineRetryAt = 0;

  constructor(emit: EmitRoundEvent, requestBaseline: () => boolean) {
    this.#emit = emit;
    this.#requestBaseline = requestBaseline;
  }

  /** A new connection counts from the start, and knows nothing of what the last one told. */
  restart(): void {
    this.#sequenceTracking.clear();
    this.#compactMarkets = new Map(this.#seededMarkets);
    this.#lastBaselineRetryAt = 0;
  }

  /** The connection may stay open for others: its sequence goes on. */
  clear(): void {
    this.#seededMarkets.clear();
    this.#compactMarkets.clear();
    this.#lastBaselineRetryAt = 0;
  }

  /** Rounds that were read elsewhere, for changes to apply to. What is live stays. */
  seedMarkets(rounds: readonly UpOrDownMarket[]): void {
    for (const round of rounds) {
      const seed = syncOutcomePricesFromQuotes(round);
      this.#seededMarkets.set(seed.slug, seed);
      if (!this.#compactMarkets.has(seed.slug)) this.#compactMarkets.set(seed.slug, seed);
    }
  }

  handleMessage(message: TransportMessage): void {
    switch (message.type) {
      case 'UPDOWN_SNAPSHOT':
      case 'UPDOWN_QUOTE':
      case 'UPDOWN_ROUND_TRANSITION':
      case 'UPDOWN_PRICE':
      case 'UPDOWN_RESOLVED':
        // Counts for the order even when the rest of the message turns out to be unusable.
        if (this.#trackMessageSequence(DELTA_STREAM, message.sequence)) this.#handleDelta(message);
        break;
      case 'UP_OR_DOWN_UPDATE':
        this.#handleUpdate(message);
        break;
      case 'MARKET_RESOLVED': {
        const verdict = parseMarketResolvedMessage(message);
        if (verdict && this.#trackMessageSequence(`resolution:${verdict.slug}`, verdict.sequence)) {
          this.#emit('market_resolved', verdict);
        }
        break;
      }
      case 'MARK_PRICE_UPDATE': {
        const price = v.safeParse(MarkPriceUpdate, message);
        if (price.success) this.#emit('mark_price_update', price.output);
        break;
      }
      case 'CANDLE_UPDATE':
        this.#emit('candle_update', message);
        break;
      case 'LIVE_BET':
        this.#emit('live_bet', message);
        break;
      case 'SUBSCRIPTION_CONFIRMED':
        this.#emit('subscription_confirmed', message);
        break;
    }
  }

  /** False for what is older than the last message of its stream. */
  #trackMessageSequence(stream: string, value: unknown): boolean {
    const sequence = parseNumeric(value);
    if (sequence === undefined || sequence < (this.#sequenceTracking.get(stream) ?? sequence)) return false;
    this.#sequenceTracking.set(stream, sequence);
    return true;
  }

  #handleDelta(message: TransportMessage): void {
    const { type, timestamp, resolvedAtMs } = message;
    if (type === 'UPDOWN_SNAPSHOT') this.#applySnapshot(message);
    else if (type === 'UPDOWN_RESOLVED') {
      const verdict = parseMarketResolvedMessage({
        ...message,
        type: 'MARKET_RESOLVED',
        timestamp: resolvedAtMs ?? timestamp,
      });
      if (verdict) this.#emit('market_resolved', verdict);
    } else if (typeof message.slug === 'string') this.#applyRoundDelta(message, message.slug);
    else if (type === 'UPDOWN_PRICE') this.#tellPairPrice(message);
  }

  #applySnapshot({ markets, timestamp }: TransportMessage): void {
    if (!Array.isArray(markets)) return;
    const rounds = readUpOrDownMarkets(markets).map(syncOutcomePricesFromQuotes);
    for (const round of rounds) this.#compactMarkets.set(round.slug, round);
    if (rounds.length > 0) this.#lastBaselineRetryAt = 0;
    this.#emitRounds(rounds, timestamp);
  }

  #applyRoundDelta(message: TransportMessage, slug: string): void {
    const { fields, type, timestamp } = message;
    const known = this.#compactMarkets.get(slug);
    if (!known) {
      this.#retryBaseline();
      return;
    }
    if (!isRecord(fields)) return;
    // Null takes a field away: the reader drops it.
    const changed = readUpOrDownMarket({ ...known, ...fields, slug });
    if (!changed) return;
    const round = syncOutcomePricesFromQuotes(changed);
    this.#compactMarkets.set(slug, round);
    this.#emitRounds([round], timestamp);
    if (type === 'UPDOWN_PRICE') this.#tellResolverPrice(message, round);
  }

  #tellResolverPrice(message: TransportMessage, round: UpOrDownMarket): void {
    const { fields, timestamp, sourceTimestamp, asset, timeframe } = message;
    const currentPrice = isRecord(fields) ? parseNumeric(fields.currentPrice) : undefined;
    if (currentPrice === undefined || currentPrice <= 0) return;
    const { slug, resolverWindowSeconds } = round;
    const toldAt = parseNumeric(timestamp) ?? serverNow();
    this.#emit('market_price_update', {
      type: 'MARKET_RESOLVER_PRICE_UPDATE',
      timestamp: toldAt,
      sourceTimestamp: parseNumeric(sourceTimestamp) ?? toldAt,
      slug,
      asset: readText(asset) ?? round.asset ?? '',
      timeframe: readText(timeframe) ?? round.candleInterval ?? '',
      currentPrice,
      ...((resolverWindowSeconds === 30 || resolverWindowSeconds === 60) && { resolverWindowSeconds }),
    });
  }

  #tellPairPrice({ pair, fields, sourceTimestamp, source }: TransportMessage): void {
    const markPrice = isRecord(fields) ? parseNumeric(fields.markPrice) : undefined;
    if (!isRecord(fields) || typeof pair !== 'string' || markPrice === undefined) return;
    this.#emit('mark_price_update', {
      type: 'MARK_PRICE_UPDATE',
      pair,
      speed: '1s',
      markPrice,
      indexPrice: parseNumeric(fields.indexPrice) ?? markPrice,
      fundingRate: 0,
      nextFundingTime: 0,
      eventTime: parseNumeric(sourceTimestamp),
      source: readText(source),
    });
  }

  /** The older form, which tells whole rounds and has an order of its own for each. */
  #handleUpdate({ markets, timestamp }: TransportMessage): void {
    const rounds = readUpOrDownMarkets(markets);
    if (!timestamp || !markets) {
      this.#emitRounds(rounds, timestamp);
      return;
    }
    const newer = rounds.filter(({ slug }) => this.#trackMessageSequence(slug, timestamp));
    if (newer.length > 0) this.#emitRounds(newer.map(syncOutcomePricesFromQuotes), timestamp);
  }

  #emitRounds(markets: readonly UpOrDownMarket[], timestamp: unknown): void {
    this.#emit('up_or_down_update', {
      type: 'UP_OR_DOWN_UPDATE',
      timestamp: parseNumeric(timestamp),
      markets,
    });
  }

  #retryBaseline(): void {
    const now = Date.now();
    const isEarly = Math.abs(now - this.#lastBaselineRetryAt) < BASELINE_RETRY_MS;
    if (!isEarly && this.#requestBaseline()) this.#lastBaselineRetryAt = now;
  }
}
