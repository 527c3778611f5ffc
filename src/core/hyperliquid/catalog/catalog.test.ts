/*
 * Follows catalogue records from the backend's form to what a user sees and presses: adapted
 * events and books, the comparison of two catalogues, the event shape shared by venues, and
 * artwork. The fixture numbers its markets' outcomes from 5 upwards. A side's coin is that number
 * followed by 0 for YES or 1 for NO, so '#61' is the NO side of outcome 6. The ids and coins
 * expected below rest on this numbering.
 */
import { buildEventBookmark } from '@/core/markets/bookmarks/eventBookmarks';
import { extractEventOutcomes } from '@/core/markets/outcomes/eventOutcomes';
import type { Hip4OrderbookDto } from '@/core/predictions/discovery/hip4Contract';
import { adaptBackendHip4Events } from './adaptCatalog';
import { adaptBackendHip4Orderbook, getBackendHip4SideContext } from './adaptMarketData';
import { compareHip4Catalogs } from './compareCatalogs';
import { getHip4ArtworkSources, getHip4EventArtworkSources, getOutcomeEntityArtworkUrl } from './hip4Artwork';
import { aHip4Event, aHip4Record } from './hip4Event.fixture';
import {
  buildHip4BuySheetPayload,
  findHip4MarketForOutcome,
  hip4EventToUnifiedEvent,
} from './hip4UnifiedEvent';

/**
 * The null deadline is what yields the empty expiry below. `as const` keeps `kind` a literal,
 * which the payoff union needs.
 */
const binary = {
  kind: 'binary_at_time',
  source: 'legacy',
  underlying: 'BTC',
  threshold: '90000',
  deadline: null,
  period: null,
  twapSeconds: null,
  priceDescription: null,
} as const;

describe('the catalogue', () => {
  test('an unknown price is none, and 0 is one', () => {
    // Four hundred nines exceed the largest double, about 1.8e308, so the volume must come out as
    // unknown and not as Infinity.
    const [market] = aHip4Event({ markets: [{ prices: [null, '0'], volume24h: '9'.repeat(400) }] }).markets;
    expect(market).toMatchObject({ yesPrice: Number.NaN, noPrice: 0, volume24h: Number.NaN });
    expect(market?.priceAvailability).toEqual({ YES: false, NO: true });
    // The context is refused for a null price only; a check for falsy values would also be at risk
    // of losing the '0' of the NO side.
    expect(getBackendHip4SideContext(market, 'YES')).toBeNull();
    expect(getBackendHip4SideContext(market, 'NO')).toEqual({ coin: '#51', markPx: '0' });
  });

  // Forty hex digits keep their upper case, while thirty-nine drop the deployer. A venue of blanks
  // counts as no venue.
  test.each([
    [
      { deployer: `0x${'A'.repeat(40)}`, venue: ' Out ' },
      { deployer: `0x${'A'.repeat(40)}`, venue: 'out' },
    ],
    [
      { deployer: `0x${'a'.repeat(39)}`, venue: '  ' },
      { deployer: undefined, venue: undefined },
    ],
    [{ quoteToken: ' usdh' }, { quoteAsset: 'USDH' }],
  ])('a market with %j', (fields, expected) => {
    expect(aHip4Event({ markets: [fields] }).markets[0]).toMatchObject(expected);
  });

  test('sides without a label are Yes and No', () => {
    const record = aHip4Record();
    // The labels are blanked in the raw record, before adapting, because the side names are fixed
    // in that step.
    for (const side of record.markets[0]?.sides ?? []) side.label = '';
    const [event] = adaptBackendHip4Events([record]);
    expect(event?.markets[0]?.sideNames).toEqual(['Yes', 'No']);
  });

  // In the third case the first market has a binary payoff, yet the event is a question: the
  // payoff is ignored and the description supplies the bucket.
  test.each([
    [
      { markets: [{ payoff: binary }] },
      { type: 'priceBinary', priceBinary: { targetPrice: '90000', expiry: '' } },
    ],
    [
      {
        markets: [{ payoff: { ...binary, kind: 'binary_touch', source: 'template', target: '1' } as const }],
      },
      { type: 'priceTouch', priceTouch: { targetPrice: '1', twapSeconds: 0, priceDescription: '' } },
    ],
    [
      {
        markets: [{ payoff: binary }, {}],
        description: 'class:priceBucket|underlying:ETH|priceThresholds:1,2',
      },
      { type: 'multiOutcome', priceBinary: null, priceBucket: { priceThresholds: ['1', '2'], expiry: '' } },
    ],
    [{ markets: [] }, { type: 'custom', priceBucket: null }],
  ])('the kind of event %#', (fields, expected) => {
    expect(aHip4Event(fields)).toMatchObject(expected);
  });

  test('settled outcomes are those that the event or the market names, each once', () => {
    // The third market, outcome 7, is settled by its fraction; a payout of '0' is still a
    // settlement.
    const markets = [{}, {}, { fraction: '0' }];
    expect(aHip4Event({ markets, settledOutcomeIds: [5] }).settledOutcomeIds).toEqual([5, 7]);
    expect(aHip4Event({ markets, settledOutcomeIds: [7] }).settledOutcomeIds).toEqual([7]);
  });

  test('a side without a book fails alone', () => {
    const side = {
      coin: '#50',
      bids: [{ price: '0.4', size: '7', orderCount: 2 }],
      asks: [],
      errorCode: null,
    };
    // 'soon' is no date, so its time falls back to 0. The cast allows a book with just the fields
    // that the adapter reads.
    const book = {
      sides: [
        { ...side, state: 'complete', observedAt: 'soon' },
        { ...side, state: 'unavailable', observedAt: null },
      ],
    } as unknown as Hip4OrderbookDto;
    expect(adaptBackendHip4Orderbook(book, 'YES')).toEqual({
      coin: '#50',
      time: 0,
      levels: [[{ px: '0.4', sz: '7', n: 2 }], []],
    });
    // The error is thrown only when the NO side is asked for, and a null error code gets the
    // general one.
    expect(() => adaptBackendHip4Orderbook(book, 'NO')).toThrow(
      expect.objectContaining({ message: expect.stringMatching(/^NO HIP-4/), code: 'HIP4_UNAVAILABLE' }),
    );
  });
});

describe('a comparison of catalogues', () => {
  const event = (volume24h: string, fields = {}) => aHip4Event({ markets: [{ volume24h }], ...fields });
  const unpriced = aHip4Event({ markets: [{ prices: [null, '1'] }] });
  // The gap is not measured against the larger volume: 51 of 1051 would be 4.9 %, yet it is
  // reported, while 49 against 1000 passes. 10.9 against 10 is 9 % apart and still no finding, so
  // tiny gaps are let through. An unknown price is reported even when both catalogues agree on it.
  // The 'markets' case sets the provider id by hand, so that the events still match and their
  // markets get compared.
  test.each([
    ['nothing', event('10.9'), event('10'), []],
    ['a volume within 5 %', event('1049'), event('1000'), []],
    ['a volume beyond', event('1051'), event('1000'), ['volume']],
    ['a status', event('1'), event('1', { status: 'settled' }), ['event_status']],
    ['an unknown price', unpriced, unpriced, ['side_price']],
    [
      'markets',
      event('1'),
      aHip4Event({ providerEventId: 'outcome-5', markets: [{ prices: ['0.5', '0.4'], volume24h: '1' }, {}] }),
      ['market_count', 'market_identity', 'side_price', 'payoff'],
    ],
    ['the event', event('1'), event('1', { providerEventId: 'outcome-6' }), ['event_identity']],
  ])('finds %s', (_, direct, backend, categories) => {
    expect(compareHip4Catalogs([direct], [backend]).categories).toEqual(categories);
  });

  test('counts each finding', () => {
    const settled = event('1', { status: 'settled' });
    // Both direct events carry the same id, and the counts show each held against the one backend
    // event: the status differs twice, the volume only for 9 against 1.
    expect(compareHip4Catalogs([event('1'), event('9')], [settled])).toEqual({
      categories: ['event_count', 'event_identity', 'event_status', 'volume'],
      counts: { event_count: 1, event_identity: 1, event_status: 2, volume: 1 },
      directEventCount: 2,
      backendEventCount: 1,
    });
  });
});

describe('as an event of every venue', () => {
  test('it is resolved when all of its outcomes are settled', () => {
    const status = (settledOutcomeIds: number[], markets = [{}, {}]) =>
      hip4EventToUnifiedEvent(aHip4Event({ markets, settledOutcomeIds })).status;
    // The last case has no markets. A bare "every outcome is settled" is true of an empty list, so
    // it must be kept from reading as resolved.
    expect([status([5, 6]), status([5]), status([], [])]).toEqual(['resolved', 'active', 'active']);
  });

  test('a decided answer is offered no more, and a bookmark names one that trades', () => {
    // Outcome 5 is settled and comes first, so the bookmark has to pass over it to reach 6.
    const event = hip4EventToUnifiedEvent(aHip4Event({ markets: [{ fraction: '0' }, {}] }));
    expect(extractEventOutcomes(event).map(({ conditionId }) => conditionId)).toEqual(['hip4:6']);
    expect(buildEventBookmark(event).meta?.hip4OutcomeId).toBe(6);
  });

  test('one price tells the other, within 0 and 1; a market without any is still open', () => {
    // A price of 1.3 is cut to 1, and a lone NO price of 0.65 gives YES 1 - 0.65 = 0.35. Without
    // either price there is nothing to derive from, so the outcomes stay empty.
    const prices = [[null, null] as const, ['1.3', '0'] as const, [null, '0.65'] as const];
    const event = aHip4Event({ markets: prices.map((pair) => ({ prices: pair })) });
    const [unpriced, ...priced] = hip4EventToUnifiedEvent(event).markets;
    expect(unpriced).toMatchObject({ outcomes: [], tradingActive: true, question: 'Winner - Team 5' });
    expect(priced[0]).toMatchObject({ tradingActive: true, groupItemTitle: 'Team 6' });
    expect(priced.map(({ outcomes }) => outcomes.map(({ price, tokenId }) => [price, tokenId]))).toEqual([
      [
        [1, '#60'],
        [0, '#61'],
      ],
      [
        [0.35, '#70'],
        [0.65, '#71'],
      ],
    ]);
  });

  test('a price question without a name of its own takes the event’s', () => {
    // 'Recurring' counts as no name, even with blanks around it.
    const event = aHip4Event({
      title: 'BTC > $90,000?',
      markets: [{ title: ' Recurring ', payoff: binary }],
    });
    expect(hip4EventToUnifiedEvent(event).markets[0]?.question).toBe('BTC > $90,000?');
  });

  test('a pressed outcome leads back to its market and side', () => {
    const event = hip4EventToUnifiedEvent(aHip4Event({ markets: [{}, {}] }));
    // The label here is a team and names no side; the condition id alone must find the market.
    const byCondition = { label: 'Team 6', conditionId: 'hip4:6', marketId: 'hyperliquid:hip4-6' };
    expect(findHip4MarketForOutcome(event, byCondition)?.outcomeId).toBe(6);
    // Without a token the label picks the side, regardless of case and outer blanks.
    expect(buildHip4BuySheetPayload(event, { ...byCondition, label: ' no ' })).toMatchObject({
      outcomeId: 6,
      side: 'NO',
      action: 'buy',
    });
    // A token outranks the label: '#51' buys NO even under 'Yes', and '#50' buys YES even under
    // 'No'.
    expect(buildHip4BuySheetPayload(event, { label: 'Maybe', tokenId: '#50' })?.side).toBe('YES');
    expect(buildHip4BuySheetPayload(event, { label: 'Yes', tokenId: '#51' })?.side).toBe('NO');
    expect(buildHip4BuySheetPayload(event, { label: 'No', tokenId: '#50' })?.side).toBe('YES');
    // '#70' would belong to outcome 7, which this event of 5 and 6 does not have.
    expect(buildHip4BuySheetPayload(event, { label: 'Yes', tokenId: '#70' })).toBeNull();
    expect(buildHip4BuySheetPayload({ ...event, hip4Event: undefined }, byCondition)).toBeNull();
  });
});

describe('artwork', () => {
  // Compares paths only, so the expectations do not depend on the host.
  const paths = (sources: object) => Object.values(sources).map((url) => url && new URL(url).pathname);
  const drawn = { venue: 'OUT' };

  // Token pictures use the lower-case symbol and coin pictures the upper-case one, but a prefix
  // such as 'xyz' keeps its lower case and its colon is encoded. Symbols with a space or a path
  // step give no address at all.
  test.each([
    [' btc ', ['/hyperliquid-app/outcomes/tokens/btc.webp', '/hyperliquid-app/coins/BTC.svg']],
    ['xyz:tsla', ['/hyperliquid-app/coins/xyz%3ATSLA.svg']],
    ['DOGE', ['/hyperliquid-app/coins/DOGE.svg']],
    ['BAD SYMBOL', []],
    ['../a', []],
    [null, []],
  ])('of the symbol %p', (symbol, expected) => {
    expect(paths(getHip4ArtworkSources(symbol))).toEqual(expected);
  });

  // In the second case only the second market has the venue, yet the outcome picture is that of
  // the first, 5. The question picture appears just for the event with several markets.
  test.each([
    [{ markets: [{ payoff: binary }] }, paths(getHip4ArtworkSources('BTC'))],
    [
      { markets: [{}, drawn] },
      ['/hyperliquid-app/outcomes/question/2.png', '/hyperliquid-app/outcomes/outcome/5.png'],
    ],
    [{ markets: [drawn] }, ['/hyperliquid-app/outcomes/outcome/5.png']],
    [{ markets: [{}, {}] }, []],
  ])('of event %#', (fields, expected) => {
    expect(paths(getHip4EventArtworkSources(aHip4Event(fields)))).toEqual(expected);
  });

  test('only of a whole number', () => {
    expect([-1, 2.5].map((id) => getOutcomeEntityArtworkUrl('outcome', id))).toEqual([undefined, undefined]);
  });
});
