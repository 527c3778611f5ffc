/*
 * Turns the backend's event and market records into the objects that screens read, with no request
 * and no state of its own. An event adapts its markets first, then gets its price terms: a
 * question from the bucket in its description, any other event from the payoff of its first
 * market. Number texts that cannot be read become NaN, so that a real 0 stays apart from an
 * unknown. The source records travel along in the `backend…` fields, where a side's market data is
 * later looked up.
 */
import type { Hip4EventDto, Hip4MarketDto } from '@/core/predictions/discovery/hip4Contract';
import { parseNumeric } from '@/core/records';
import { normalizeQuoteAsset } from '../cash/cashState';
import { getHip4PriceBucketInfo } from '../outcomes/descriptions';
import { type Hip4Event, type Hip4OutcomeMarket, type Hip4PriceBucket, nameHip4Sides } from './hip4Event';

/**
 * Tests the form only: hex digits in either case pass, and the address keeps its case.
 */
const DEPLOYER = /^0x[0-9a-f]{40}$/i;

/** The backend's catalogue as screens use it. */
export const adaptBackendHip4Events = (records: readonly Hip4EventDto[]): Hip4Event[] =>
  records.map(adaptEvent);

function adaptEvent(record: Hip4EventDto): Hip4Event {
  const markets = record.markets.map(adaptMarket);
  const isQuestion = record.containerKind === 'question';
  // Either sign is enough, as the market's status and its settlement are separate fields.
  const settled = record.markets.filter(
    ({ status, settlement }) => status === 'settled' || settlement.state === 'settled',
  );
  // The Set keeps an outcome named by both the event and its market from appearing twice: [5] and
  // a settled market 7 give [5, 7].
  return {
    id: record.providerEventId,
    title: record.title,
    description: record.description,
    ...(isQuestion ? several : termsOf(record.markets[0])),
    priceBucket: isQuestion ? readPriceBucket(record.description) : null,
    endDate: record.endTime,
    markets,
    settledOutcomeIds: [
      ...new Set([...record.settledOutcomeIds, ...settled.map((market) => market.outcomeId)]),
    ],
    totalVolume24h: readVolume(record.volume24h),
    backendDto: record,
    backendEventId: record.id,
    backendProviderEventId: record.providerEventId,
    backendContainerKind: record.containerKind,
    backendFallbackOutcomeId: record.fallbackOutcomeId,
    backendStatus: record.status,
    backendMarketIds: [...record.marketIds],
  };
}

type Terms = Pick<Hip4Event, 'type' | 'priceBinary' | 'priceTouch'>;

/**
 * A question has no terms of its own, whatever payoff its first market carries.
 */
const several: Terms = { type: 'multiOutcome', priceBinary: null, priceTouch: null };

/**
 * An event without markets arrives here as undefined and ends as 'custom'.
 */
function termsOf(market: Hip4MarketDto | undefined): Terms {
  const payoff = market?.payoff;
  if (payoff?.kind === 'binary_at_time') {
    const { underlying, threshold: targetPrice, deadline, period } = payoff;
    const priceBinary = { underlying, targetPrice, expiry: deadline ?? '', period };
    return { type: 'priceBinary', priceBinary, priceTouch: null };
  }
  if (payoff?.kind === 'binary_touch') {
    const priceTouch = {
      underlying: payoff.underlying,
      targetPrice: payoff.target,
      expiry: payoff.deadline ?? '',
      twapSeconds: payoff.twapSeconds ?? 0,
      priceDescription: payoff.priceDescription ?? '',
    };
    return { type: 'priceTouch', priceBinary: null, priceTouch };
  }
  return { type: 'custom', priceBinary: null, priceTouch: null };
}

/**
 * No bucket stays null; a bucket without an expiry gets '' instead, as the price terms do.
 */
function readPriceBucket(description: string): Hip4PriceBucket | null {
  const info = getHip4PriceBucketInfo(description);
  return info && { ...info, expiry: info.expiry ?? '' };
}

/**
 * Position decides the side: the first is Yes, the second No, whatever their labels say.
 */
function adaptMarket(record: Hip4MarketDto): Hip4OutcomeMarket {
  const [yes, no] = record.sides;
  const yesPrice = readPrice(yes.markPrice);
  const noPrice = readPrice(no.markPrice);
  const { deployer, venue } = record;
  return {
    outcomeId: record.outcomeId,
    name: record.title,
    description: record.description,
    yesPrice,
    noPrice,
    yesCoin: yes.coin,
    noCoin: no.coin,
    quoteAsset: normalizeQuoteAsset(record.quoteToken),
    volume24h: readVolume(record.volume24h),
    sideNames: nameHip4Sides([yes.label, no.label]),
    sdkOutcomeSlugs: {},
    deployer: deployer && DEPLOYER.test(deployer) ? deployer : undefined,
    venue: venue?.trim().toLowerCase() || undefined,
    backendDto: record,
    backendMarketId: record.id,
    backendProviderMarketId: record.providerMarketId,
    backendEventId: record.eventId,
    backendContainer: record.container,
    backendPayoff: record.payoff,
    backendSettlement: record.settlement,
    backendTemplate: record.template,
    backendStatus: record.status,
    backendSides: record.sides,
    priceAvailability: { YES: Number.isFinite(yesPrice), NO: Number.isFinite(noPrice) },
  };
}

const readPrice = (text: string | null): number => parseNumeric(text) ?? Number.NaN;

function readVolume(text: string | null): number {
  const volume = parseNumeric(text) ?? Number.NaN;
  // A comparison with NaN is false, so an unknown volume passes through as NaN.
  return volume < 0 ? Number.NaN : volume;
}
