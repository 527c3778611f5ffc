/*
 * Feeds hand-made books, holder lists, trades and resolution records to the summary builders and
 * compares the lines they produce, so that figures and wording are checked together. Small
 * factories fill in the fields that a case does not care about. Two tests switch the app to
 * Spanish; the language is shared by the tests here, so both go back to English before they check
 * anything.
 */
import type {
  ActivityTrade,
  MarketHolder,
  MarketResolution,
} from '@/core/predictions/discovery/marketDetail';
import type { MarketTrade } from '@/core/sdk/predictions/PredictionMarketService';
import { setAppLanguage } from '@/ui/language';
import { buildBookLadder, describeSpread } from './bookLadder';
import {
  buildHolderSides,
  describeHolder,
  describeHolderSide,
  getBigMoneySummary,
  getHolderShare,
} from './holderSides';
import { summarizeResolution } from './resolutionSummary';
import {
  describeTrade,
  describeTradeShort,
  mapActivityTrades,
  mapFallbackTrades,
  summarizeMoneyFlow,
} from './tradeRows';

describe('the ladder', () => {
  // Takes text as well as numbers, since the builder converts both.
  const levels = (...pairs: [number | string, number | string][]) =>
    pairs.map(([price, size]) => ({ price, size }));
  // Unsorted on purpose, with levels that must fall out: prices of 0 and 1, a size of 0 and a
  // price that is no number. Three levels remain on each side.
  const book = {
    bids: levels([0.4, 50], ['0.44', '100'], [0.43, 200], [0, 10], [0.45, 0]),
    asks: levels([0.5, 300], [0.46, 150], [0.47, 100], [1, 10], ['?', 10]),
  };

  // The asks hold 550 shares and the bids 350, so 550 is the scale for both. The ask at 0.46 has
  // 150 / 550, or 27 percent, and the next one 250 / 550, or 45. For No the sides change places
  // and prices are mirrored: the bid at 0.44 becomes the ask at 0.56, with the same depth.
  test.each([
    [
      'YES',
      'ask:0.5 100, ask:0.47 45, ask:0.46 27, bid:0.44 18, bid:0.43 55, bid:0.4 64',
      'Best bid 44¢ · best ask 46¢',
    ],
    [
      'NO',
      'ask:0.6 64, ask:0.57 55, ask:0.56 18, bid:0.54 27, bid:0.53 45, bid:0.5 100',
      'Best bid 54¢ · best ask 56¢',
    ],
  ] as const)('of %s', (side, rows, best) => {
    const ladder = buildBookLadder({ ...book, side });
    const shown = [...ladder.asks, ...ladder.bids].map(
      ({ key, depth }) => `${key} ${Math.round(depth * 100)}`,
    );
    expect(shown.join(', ')).toBe(rows);
    expect(describeSpread(ladder)).toEqual({ spread: 'Spread 2¢', best });
  });

  test('tells prices apart that lie within one cent', () => {
    // 0.96 less 0.957 is 0.003, which whole cents would show as no spread.
    const ladder = buildBookLadder({ bids: levels([0.957, 10]), asks: levels([0.96, 10], [0.962, 10]) });
    expect(describeSpread(ladder)).toEqual({ spread: 'Spread 0.3¢', best: 'Best bid 95.7¢ · best ask 96¢' });
  });

  test('measures depth by the levels that it keeps; one side alone has no spread, a crossed book one of 0', () => {
    // With one level kept, the bid at 0.44 is measured against its own 100 shares and not against
    // the 350 of the full side, so its depth is 1.
    const ladder = buildBookLadder({ bids: book.bids, asks: [], levels: 1 });
    expect(ladder.bids).toEqual([
      { key: 'bid:0.44', kind: 'bid', price: 0.44, shares: 100, total: 44, depth: 1 },
    ]);
    expect(describeSpread(ladder)).toEqual({});
    // The best ask of 0.5 lies below the best bid of 0.6; the difference of -0.1 is raised to 0.
    expect(buildBookLadder({ bids: levels([0.6, 1]), asks: levels([0.5, 1]) }).spread).toBe(0);
  });
});

describe('holders', () => {
  // At the fixed price of 0.5 the default 2,000 shares are worth $1,000, the figure that the
  // verdicts below add up.
  const holder = (totalPnlUsd: number, avgPrice?: number, shares = 2000): MarketHolder => ({
    wallet: '0x1',
    shares,
    currentPrice: 0.5,
    totalPnlUsd,
    avgPrice,
  });
  // Gives no token ids, so the index decides: the first list is Yes. Without totals, the counts
  // and values come from the holders themselves.
  const sidesOf = (yes: MarketHolder[], no: MarketHolder[]) =>
    buildHolderSides({
      totals: [],
      outcomes: [yes, no].map((holders, outcomeIndex) => ({
        tokenId: `t${outcomeIndex}`,
        outcomeIndex,
        holders,
      })),
    });
  // Neither has an entry price, so a side made of these alone shows no entry range.
  const [winner, loser] = [holder(5), holder(-5)];

  // In the first row No has four losing holders and Yes three, yet Yes is named because it is
  // looked at first. One winner on each side is a tie, which also goes to Yes. "Top 2" comes from
  // the longer list, and two empty lists give no verdict.
  test.each([
    [
      [holder(-1, 0.32), holder(-1, 0.45), loser, winner],
      [loser, loser, loser, loser],
      'Big Yes holders are underwater',
      '3 of the top 4 are losing · avg entry 32–45¢',
    ],
    [[loser, loser], [loser, loser, loser], 'Big No holders are underwater', '3 of the top 3 are losing'],
    [[winner], [winner], 'Big money leans Yes', 'Top 1: $1.00K Yes vs $1.00K No'],
    [[winner], [winner, loser], 'Big money leans No', 'Top 2: $2.00K No vs $1.00K Yes'],
    [[], [], undefined, undefined],
  ])('verdict %#', (yes, no, title, detail) => {
    const summary = getBigMoneySummary(sidesOf(yes, no));
    expect([summary?.title, summary?.detail]).toEqual([title, detail]);
  });

  test('are described in the language of the app', async () => {
    const [losing, leaning] = [sidesOf([loser, loser, holder(-1, 0.4)], []), sidesOf([winner], [winner])];
    // Gathers a text from each branch of interest: both kinds of verdict, both kinds of standing,
    // and holders with and without an entry price.
    const describeAll = () => [
      ...[losing, leaning].map(getBigMoneySummary).flatMap((summary) => [summary?.title, summary?.detail]),
      ...[losing.yes, leaning.yes].map(describeHolderSide),
      ...losing.yes.holders.map((one) => describeHolder(one).detail),
    ];
    const english = describeAll();
    await setAppLanguage('es');
    const spanish = describeAll();
    await setAppLanguage('en');
    expect(spanish).toHaveLength(english.length);
    // No line may be the same in both languages. The pattern after it also finds a single English
    // word left inside a line that is otherwise translated.
    expect(spanish.filter((text) => english.includes(text))).toEqual([]);
    expect(spanish.join()).not.toMatch(/yes|holders|losing|entry|shares/i);
  });

  // Index 0 would mean Yes, but the token is the one given for No. The listed holders are worth
  // $3,500 and both are winning, so the $12.3K and the one losing holder can come only from the
  // totals.
  test("the token decides the side, and the backend's totals stand over the listed holders", () => {
    const sides = buildHolderSides(
      {
        outcomes: [{ tokenId: 'n', outcomeIndex: 0, holders: [winner, holder(1, 0.4, 5000)] }],
        totals: [{ tokenId: 'n', topValueUsd: 12_345, losingCount: 1, winningCount: 1 }],
      },
      { yesTokenId: 'y', noTokenId: 'n' },
    );
    expect([sides.yes, sides.no].map(describeHolderSide)).toEqual(['Yes $0', 'No $12.3K · 1 of 2 losing']);
    // Yes is worth 0 of 12,345, which is a share of 0 and not an unknown one.
    expect(getHolderShare(sides)).toBe(0);
    // The holder listed second comes first, as 5,000 shares at 0.5 are worth more than 2,000.
    expect(sides.no.holders.map(describeHolder)[0]).toEqual({
      name: '0x1',
      detail: '5,000 shares · avg 40¢',
      amount: '$2,500',
      pnl: 1,
    });
  });
});

// The first holder's $60 for 100 shares tells a price of 0.6, so the second's 200 shares are worth
// $120 and the side $180. Bought at 0.5, they are winning. The first has no entry price and so no
// result; alone, it leaves the standing out.
test('holders of whom less is known have the price of the others, and nobody is said to lose unheard', () => {
  const [priced, unpriced] = [
    { wallet: '0x1', shares: 100, currentValueUsd: 60 },
    { wallet: '0x2', shares: 200, avgPrice: 0.5 },
  ];
  const worthOf = (holders: MarketHolder[]) => {
    const outcomes = [{ tokenId: 'y', outcomeIndex: 0, holders }];
    return describeHolderSide(buildHolderSides({ totals: [], outcomes }).yes);
  };
  expect(worthOf([priced, unpriced])).toBe('Yes $180 · 1 of 2 winning');
  expect(worthOf([priced])).toBe('Yes $60');
});

describe('trades', () => {
  // The outcome is empty and the time is in seconds unless a case says otherwise. The fields come
  // last, so even an explicit undefined replaces a default.
  const trade = (
    side: 'BUY' | 'SELL',
    shares: number,
    fields: Partial<ActivityTrade> = {},
  ): ActivityTrade => ({
    txHash: '0xa',
    tokenId: 't',
    side,
    outcome: '',
    outcomeIndex: 0,
    shares,
    price: 0.5,
    timestamp: 1_700_000_000,
    wallet: '0x1',
    ...fields,
  });

  test('both sources give the same row', () => {
    const rows = mapActivityTrades([trade('BUY', 120)]);
    // The same trade under other field names, with a time a thousand times as large and spaces
    // around the outcome. Both rows must still be equal.
    const fallback: MarketTrade = {
      transactionHash: '0xa',
      asset: 't',
      side: 'BUY',
      outcome: ' Yes ',
      outcomeIndex: 0,
      size: 120,
      price: 0.5,
      timestamp: 1_700_000_000_000,
      name: '',
      pseudonym: '',
      proxyWallet: '0x1',
      profileImage: '',
    };
    expect(mapFallbackTrades([fallback])).toEqual(rows);
    expect(rows.flatMap((row) => [row.id, describeTrade(row), describeTradeShort(row)])).toEqual([
      '0xa:t:0',
      'Bought Yes · 120 shares at 50¢',
      'Bought Yes · 50¢',
    ]);
  });

  test('what one does not say of its outcome, another of the same token does', () => {
    // The first trade has neither name nor index; it shares its token with the second, which has
    // both.
    const [unnamed, named] = [{ outcome: undefined, outcomeIndex: undefined }, { outcome: 'Maren Oduya' }];
    const rows = mapActivityTrades([trade('BUY', 120, unnamed), trade('SELL', 5, named)]);
    expect(rows[0]).toMatchObject({ outcome: 'Maren Oduya', outcomeIndex: 0 });
  });

  // In the first case 400 shares bought at 0.5 make $200 and 150 sold make $75; the two times lie
  // 7,200 seconds apart, hence two hours. Of the $200 bought, $150 went into Yes, or 0.75. A
  // single trade spans no time and a sale gives no such share. In the last case the given counts
  // serve without trades.
  test.each([
    [
      undefined,
      [
        trade('BUY', 300),
        trade('BUY', 100, { outcomeIndex: 1 }),
        trade('SELL', 150, { timestamp: 1_700_007_200 }),
      ],
      {
        title: 'Last 2 hours: 2 buys, 1 sell',
        detail: '$200 bought · $75 sold',
        windowLabel: 'last 2 hours',
        intoYesShare: 0.75,
      },
    ],
    [
      undefined,
      [trade('SELL', 150)],
      {
        title: '1 sell, 0 buys',
        detail: '$75 sold · $0 bought',
        windowLabel: undefined,
        intoYesShare: undefined,
      },
    ],
    [
      { buyCount: 4, sellCount: 4, buyUsd: 9, windowSeconds: 60 },
      [],
      { title: 'Last 1 min: 4 buys, 4 sells', detail: '$9 bought · $0 sold' },
    ],
  ])('money flow %#', (stats, trades, flow) => {
    // Compares just the fields that a row lists, so the last row says nothing of its window label
    // or Yes share.
    expect(summarizeMoneyFlow(stats, mapActivityTrades(trades))).toMatchObject(flow);
    expect(summarizeMoneyFlow(undefined, [])).toBeUndefined();
  });
});

describe('the resolution', () => {
  // A final outcome is set for resolved records alone, while the proposed one is there for each
  // status, so the lead can be told by it.
  const record = (status: string, outcome: string, wasDisputed = false) =>
    ({
      status,
      proposedOutcome: outcome,
      finalOutcome: status === 'resolved' ? outcome : null,
      wasDisputed,
    }) as MarketResolution;
  const [no, yes] = [record('resolved', 'No'), record('resolved', 'Yes')];

  // One verdict among three markets does not settle the event, and then the market's status picks
  // open or resolving. In the third row the null drops out, two of two are resolved, and Yes leads
  // although No comes first. The unknown status is neither final nor under way, so the event stays
  // open.
  test.each([
    ['one early No among three markets', [no], 'open', 3, 'open', undefined, undefined],
    ['the same once trading has ended', [no], 'closed', 3, 'resolving', 'Awaiting result', undefined],
    ['a record for every market', [no, yes, null], 'closed', 2, 'resolved', 'Resolved: Yes', 'Yes'],
    ['the only market', [no], 'open', 1, 'resolved', 'Resolved: No', 'No'],
    ['the status alone', undefined, 'resolved', 3, 'resolved', 'Resolved', undefined],
    ['nothing', [], 'open', 0, 'open', undefined, undefined],
    ['an unknown status', [record('posed', 'Yes')], 'open', 1, 'open', undefined, undefined],
    [
      'a proposal beside a verdict',
      [no, record('proposed', 'No'), record('proposed', 'Yes')],
      'open',
      3,
      'resolving',
      'Proposed · no disputes',
      'Yes',
    ],
    [
      'a second proposal',
      [record('reproposed', 'No', true)],
      'closed',
      1,
      'resolving',
      'Proposed · disputed before',
      'No',
    ],
    ['a dispute', [record('arbitration', 'No')], 'closed', 1, 'resolving', 'Disputed', 'No'],
  ])('%s', (_, records, status, marketCount, phase, statusText, lead) => {
    const summary = summarizeResolution(records, status, marketCount);
    expect([summary.phase, summary.statusText, summary.lead?.proposedOutcome]).toEqual([
      phase,
      statusText,
      lead,
    ]);
    // The flag must agree with the text: "disputed before" matches the pattern, "no disputes" does
    // not.
    expect(summary.disputed).toBe(/disputed/i.test(statusText ?? ''));
  });

  test('is told in the language of the app', async () => {
    const records = [[yes], [record('proposed', 'No')], [record('reproposed', 'No', true)]];
    await setAppLanguage('es');
    // Covers the verdict, a proposal without disputes and one after a dispute, with the outcome's
    // name translated as well.
    const told = records.map((known) => summarizeResolution(known, 'closed', 1).statusText);
    await setAppLanguage('en');
    expect(told).toEqual(['Resuelto: Sí', 'Propuesto · sin disputas', 'Propuesto · ya hubo una disputa']);
  });
});
