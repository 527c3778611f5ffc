/*
 * Builds catalogue events for tests, from a few overridden fields. One builder gives the record in
 * the backend's form, filling in its markets and their two sides; the other sends that record
 * through the real adapter, so tests of screens and stores get what the app itself would make of
 * it. Fields that are passed in replace the defaults last.
 */
import type { Hip4EventDto, Hip4MarketDto, Hip4SideDto } from '@/core/predictions/discovery/hip4Contract';
import { adaptBackendHip4Events } from './adaptCatalog';
import type { Hip4Event } from './hip4Event';

interface MarketFixture extends Partial<Omit<Hip4MarketDto, 'sides' | 'settlement'>> {
  /** Of YES, then of NO. */
  prices?: readonly [string | null, string | null];
  /** Settles the market; null for a result that the backend does not know. */
  fraction?: string | null;
}

interface EventFixture extends Partial<Omit<Hip4EventDto, 'markets'>> {
  /**
   * Settling a market with a fraction does not touch the event around it: its status stays "open"
   * and its settledOutcomeIds stay empty unless they are passed as well.
   */
  markets?: readonly MarketFixture[];
}

/** An open event as the backend sends it. Its markets are outcomes 5, 6 and so on. */
export function aHip4Record({ markets = [{}], ...fields }: EventFixture = {}): Hip4EventDto {
  // With several markets the default is a question, with one or none a standalone outcome. The
  // containerKind follows from the prefix of this id.
  const providerEventId = fields.providerEventId ?? (markets.length > 1 ? 'question-2' : 'outcome-5');
  // The index gives each market an id of its own, unless the test names one.
  const listed = markets.map((market, index) => aMarket({ outcomeId: 5 + index, ...market }));
  return {
    id: `hyperliquid:${providerEventId}`,
    providerEventId,
    platform: 'hyperliquid',
    containerKind: providerEventId.startsWith('question-') ? 'question' : 'standalone',
    title: 'Winner',
    description: 'Who wins?',
    status: 'open',
    endTime: '2030-01-01T00:00:00.000Z',
    volume24h: '100',
    fallbackOutcomeId: null,
    settledOutcomeIds: [],
    marketIds: listed.map(({ id }) => id),
    markets: listed,
    ...fields,
  };
}

function aMarket({ prices = ['0.6', '0.4'], fraction, ...fields }: MarketFixture): Hip4MarketDto {
  const { outcomeId = 5 } = fields;
  // Null has to count as settled too, so only a missing fraction leaves the market open.
  const isSettled = fraction !== undefined;
  // The names of a side are the outcome's number with the side index behind it: outcome 5 has
  // "#50" for YES and "#51" for NO, with the asset ids 100000050 and 100000051.
  const side = <Index extends 0 | 1>(sideIndex: Index): Hip4SideDto => ({
    side: sideIndex === 0 ? 'YES' : 'NO',
    sideIndex,
    label: sideIndex === 0 ? 'Yes' : 'No',
    encoding: `${outcomeId}${sideIndex}`,
    coin: `#${outcomeId}${sideIndex}`,
    tokenName: `+${outcomeId}${sideIndex}`,
    assetId: String(100_000_000 + outcomeId * 10 + sideIndex),
    markPrice: prices[sideIndex],
    volume24h: null,
  });
  return {
    id: `hyperliquid:outcome-${outcomeId}`,
    providerMarketId: `outcome-${outcomeId}`,
    platform: 'hyperliquid',
    outcomeId,
    eventId: 'hyperliquid:outcome-5',
    container: { kind: 'standalone' },
    title: `Team ${outcomeId}`,
    description: '',
    payoff: { kind: 'custom', source: 'provider' },
    template: null,
    quoteToken: 'USDC',
    venue: null,
    feeScale: null,
    deployerFeeScale: null,
    deployer: null,
    status: isSettled ? 'settled' : 'open',
    endTime: null,
    volume24h: '50',
    sides: [side(0), side(1)],
    settlement: {
      state: isSettled ? 'settled' : 'open',
      fraction: fraction ?? null,
      yesPayout: null,
      noPayout: null,
      details: null,
    },
    ...fields,
  };
}

/** The same as screens get it. */
export function aHip4Event(fields?: EventFixture): Hip4Event {
  // The adapter returns a list, and one record is expected to give one event. The check below
  // turns an empty result into a clear failure instead of an undefined event in some later
  // assertion.
  const [event] = adaptBackendHip4Events([aHip4Record(fields)]);
  if (!event) throw new Error('An event makes an event');
  return event;
}
