import { type Hip4MarketDto, isHip4EventDto, isHip4MarketDto, isHip4OrderbookDto } from './hip4Contract';

function market(outcomeId: number, change: object = {}): Hip4MarketDto {
  const side = (index: 0 | 1) => {
    const encoding = (BigInt(outcomeId) * 10n + BigInt(index)).toString();
    return {
      side: index === 0 ? 'YES' : 'NO',
      sideIndex: index,
      label: '',
      encoding,
      coin: `#${encoding}`,
      tokenName: `+${encoding}`,
      assetId: (100_000_000n + BigInt(encoding)).toString(),
      markPrice: '0.35',
      volume24h: null,
    };
  };
  return {
    id: `hyperliquid:outcome-${outcomeId}`,
    providerMarketId: `outcome-${outcomeId}`,
    platform: 'hyperliquid',
    outcomeId,
    eventId: `hyperliquid:outcome-${outcomeId}`,
    container: { kind: 'standalone' },
    title: '',
    description: '',
    payoff: { kind: 'custom', source: 'provider' },
    template: null,
    quoteToken: 'USDC',
    venue: null,
    feeScale: null,
    deployerFeeScale: null,
    deployer: null,
    status: 'open',
    endTime: null,
    volume24h: '0',
    sides: [side(0), side(1)],
    settlement: { state: 'open', fraction: null, yesPayout: null, noPayout: null, details: null },
    ...change,
  } as Hip4MarketDto;
}

const five = market(5);
const [yes, no] = five.sides;

test('identifiers are exact even where numbers are not', () => {
  const last = market(Number.MAX_SAFE_INTEGER);
  expect(last.sides[1].encoding).toBe('90071992547409911');
  expect(isHip4MarketDto(last)).toBe(true);
  const rounded = String(Number.MAX_SAFE_INTEGER * 10 + 1);
  expect(isHip4MarketDto({ ...last, sides: [last.sides[0], { ...last.sides[1], encoding: rounded }] })).toBe(
    false,
  );
});

test.each<[string, object, boolean]>([
  ['as it should be', {}, true],
  ['swapped sides', { sides: [no, yes] }, false],
  ['an asset id without its offset', { sides: [{ ...yes, assetId: '50' }, no] }, false],
  ['a price without its zero', { sides: [{ ...yes, markPrice: '.35' }, no] }, false],
  ['a price as a number', { sides: [{ ...yes, markPrice: 0.35 }, no] }, false],
  ['the event of a question', { eventId: 'hyperliquid:question-5' }, false],
  ['a missing nullable field', { venue: undefined }, false],
  [
    'a touch payoff of the old kind',
    {
      payoff: {
        kind: 'binary_touch',
        source: 'legacy',
        underlying: '',
        target: '',
        deadline: null,
        twapSeconds: null,
        priceDescription: null,
      },
    },
    false,
  ],
  ['an unknown payoff', { payoff: { kind: 'lottery', source: 'template' } }, false],
  [
    'a number among the template’s fields',
    { template: { id: 'x', role: 'question', fields: { a: 1 } } },
    false,
  ],
])('a market with %s', (_, change, isGood) => {
  expect(isHip4MarketDto(market(5, change))).toBe(isGood);
});

test('an event and its markets name each other', () => {
  const event = {
    id: 'hyperliquid:outcome-5',
    providerEventId: 'outcome-5',
    platform: 'hyperliquid',
    containerKind: 'standalone',
    title: '',
    description: '',
    status: 'open',
    endTime: null,
    volume24h: null,
    fallbackOutcomeId: null,
    settledOutcomeIds: [],
    marketIds: [five.id],
    markets: [five],
  };
  expect(isHip4EventDto(event)).toBe(true);
  expect(isHip4EventDto({ ...event, markets: [five, five], marketIds: [five.id, five.id] })).toBe(false);
  expect(isHip4EventDto({ ...event, marketIds: ['hyperliquid:outcome-6'] })).toBe(false);
  expect(isHip4EventDto({ ...event, markets: [market(6)], marketIds: [market(6).id] })).toBe(false);

  const child = (outcomeId: number) =>
    market(outcomeId, {
      eventId: 'hyperliquid:question-7',
      container: { kind: 'question_child', questionId: 7, questionState: 'active', selectionIndex: null },
    });
  const question = {
    ...event,
    id: 'hyperliquid:question-7',
    providerEventId: 'question-7',
    containerKind: 'question',
    markets: [child(8), child(9)],
    marketIds: [child(8).id, child(9).id],
  };
  expect(isHip4EventDto(question)).toBe(true);
  expect(isHip4EventDto({ ...question, marketIds: [...question.marketIds].reverse() })).toBe(false);
  expect(isHip4EventDto({ ...question, markets: [], marketIds: [] })).toBe(true);
  expect(
    isHip4OrderbookDto({
      version: 'hip4-orderbook-v1',
      marketId: five.id,
      outcomeId: 5,
      state: 'complete',
      sides: [],
    }),
  ).toBe(false);
});
