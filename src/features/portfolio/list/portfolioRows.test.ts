import type { PredictionOrder } from '@/core/markets/account/openOrders';
import type { MoneyOnItsWay } from '@/core/moneyOnItsWay';
import type { PredictionPosition } from '@/core/positions/predictionPosition';
import type { Read } from '@/core/query/readState';
import type { DepositIntent } from '@/core/sdk/funding/depositIntent';
import type { LinkedPredictionAccount } from '@/core/trading/linked/linkedAccountRecords';
import type { HistoryEntry } from '@/features/positions/history/historyEntry';
import type { ConvertibleAsset } from '@/features/transfers/convert/convertibleAssets';
import { t } from '@/ui/language';
import { buildNeedsYou, type NeedsYouInput } from './needsYou';
import {
  buildActivityRows,
  buildAssetRows,
  buildHeldRows,
  buildPositionRows,
  type PortfolioListRow,
} from './portfolioRows';

const NOW = new Date(2026, 2, 10, 14).getTime();
const HOUR = 3_600_000;
const DAY = 24 * HOUR;

const position = (id: string, fields: Partial<PredictionPosition> = {}) =>
  ({ id, platform: 'polymarket', status: 'open', potentialPayout: 1, ...fields }) as PredictionPosition;
const order = (id: string, fields: Partial<PredictionOrder> = {}) =>
  ({
    id,
    status: 'open',
    side: 'buy',
    outcome: 'Yes',
    size: 60,
    filledSize: 0,
    price: 0.42,
    ...fields,
  }) as PredictionOrder;
const entry = (id: string, timestamp: number) => ({ id, timestamp }) as HistoryEntry;
const asset = (assetKey: string) =>
  ({ assetKey, symbol: 'USDC', chainLabel: 'Base', valueUsd: 12.5 }) as ConvertibleAsset;

/** "group-live 2": a group names its count, too. */
const keysOf = (rows: readonly PortfolioListRow[]) =>
  rows.map((row) => ('count' in row ? `${row.key} ${row.count}` : row.key));

describe('positions', () => {
  const build = ({
    reads = [answered],
    positions = [],
    unlinkedOrders = [],
  }: Partial<Parameters<typeof buildHeldRows>[0]> & { reads?: Read[] }) =>
    keysOf(buildPositionRows(buildHeldRows({ positions, unlinkedOrders, now: NOW }), reads));
  const held = [position('a'), position('won', { status: 'resolved' })];
  const answered = { data: [], isError: false };
  const awaited = { data: undefined, isError: false };
  const failed = { data: undefined, isError: true };

  test('a source that is late or has failed hides nothing that another one has', () => {
    expect(build({ reads: [answered, failed, awaited] })).toEqual(['positions-loading']);
    expect(build({ reads: [answered, failed] })).toEqual(['positions-error']);
    expect(build({})).toEqual(['positions-empty']);
    const unlinkedOrders = [order('1')];
    const rows = ['group-live 1', 'order-1'];
    expect(build({ reads: [answered, awaited], unlinkedOrders })).toEqual([...rows, 'positions-loading']);
    expect(build({ reads: [failed], unlinkedOrders })).toEqual(['positions-partial', ...rows]);
    expect(build({ reads: [{ data: [], isError: true }], positions: held })).toHaveLength(4);
  });

  test('orders for what is not held end the live group, also where they are all of it', () => {
    const unlinkedOrders = [order('1'), order('2')];
    expect(build({ positions: held, unlinkedOrders })).toEqual([
      'group-live 3',
      'position-a',
      'order-1',
      'order-2',
      'group-settled 1',
      'position-won',
    ]);
    expect(build({ positions: held.slice(1), unlinkedOrders })).toEqual([
      'group-live 2',
      'order-1',
      'order-2',
      'group-settled 1',
      'position-won',
    ]);
  });
});

describe('activity', () => {
  const deposits = ['1', '2', '3', '4'].map((id) => ({ id }) as DepositIntent);
  const build = (input: Partial<Parameters<typeof buildActivityRows>[0]>) =>
    keysOf(
      buildActivityRows(
        {
          entries: [],
          isPending: false,
          hasFailed: false,
          isNarrowed: false,
          deposits: [],
          hasMonth: false,
          now: NOW,
          ...input,
        },
        t,
      ),
    ).slice(1);

  test.each([
    ['activity-loading', { isPending: true, hasFailed: true }],
    ['activity-error', { hasFailed: true }],
    ['activity-no-match', { isNarrowed: true }],
    ['activity-empty', {}],
  ])('%s', (state, input) => expect(build(input)).toEqual([state]));

  test('each day stands in the list once, whatever the order in which rows are held', () => {
    const day = (time: number) => `day-${new Date(time).setHours(0, 0, 0, 0)}`;
    const entries = [
      entry('old', NOW - DAY),
      entry('new', NOW),
      entry('older', NOW - DAY - HOUR),
      entry('?', 0),
    ];
    expect(build({ entries, hasFailed: true, hasMonth: true, deposits })).toEqual([
      'deposit-group 4',
      'deposit-1',
      'deposit-2',
      'deposit-3',
      'all-deposits',
      'month',
      'activity-partial',
      day(NOW),
      'new',
      day(NOW - DAY),
      'old',
      'older',
      'day-none',
      '?',
    ]);
    expect(build({ entries: [entry('new', NOW)], isNarrowed: true, deposits })).toEqual([day(NOW), 'new']);
  });
});

test('a part of the wallet shows without a total, and never as an empty one', () => {
  const build = (ready: ConvertibleAsset[], state: 'isLoading' | 'isReady' | 'hasFailed', isHidden = false) =>
    buildAssetRows(
      {
        ready,
        blocked: ready.length > 0 ? [{ asset: asset('dust'), reason: 'below-minimum' }] : [],
        readyTotalUsd: 12.5,
        isLoading: false,
        isReady: false,
        hasFailed: false,
        isBalanceHidden: isHidden,
        [state]: true,
      },
      t,
    );
  const rows = build([asset('usdc')], 'isReady');
  expect(keysOf(rows)).toEqual([
    'asset-group-ready 1',
    'asset-usdc',
    'asset-group-blocked 1',
    'asset-dust',
    'asset-footer',
  ]);
  expect(rows[0]).toMatchObject({ detail: '$12.50 total' });
  const unpriced = { ...asset('rare'), valueUsd: undefined };
  expect(build([asset('usdc'), unpriced], 'isReady')[0]).toMatchObject({ detail: '$12.50+ total' });
  expect(build([asset('usdc')], 'isReady', true)[0]).toMatchObject({ detail: undefined });
  const partial = build([asset('usdc')], 'hasFailed');
  expect(keysOf(partial)).toEqual(['assets-partial', ...keysOf(rows)]);
  expect(partial[1]).toMatchObject({ detail: undefined });
  expect(keysOf(build([], 'hasFailed'))).toEqual(['assets-error']);
  expect(keysOf(build([], 'isLoading'))).toEqual(['positions-loading']);
  expect(keysOf(build([], 'isReady'))).toEqual(['asset-empty']);
});

describe('what waits for the person', () => {
  const nothing: NeedsYouInput = {
    moneyOnItsWay: [],
    arrivals: [],
    wins: [],
    orders: [],
    accounts: [],
    lockedAccounts: [],
    isBalanceHidden: false,
    now: NOW,
  };
  const handlers = {
    follow: jest.fn(),
    convert: jest.fn(),
    dismissArrival: jest.fn(),
    collect: jest.fn(),
    review: jest.fn(),
    reimport: jest.fn(),
    moveOldSafe: jest.fn(),
  };
  const build = (input: Partial<NeedsYouInput>) => buildNeedsYou({ ...nothing, ...input }, handlers, t);
  const wins = [
    position('a', { question: 'Rain?', potentialPayout: 8.2 }),
    position('b', { question: 'Snow?', potentialPayout: 3 }),
  ];

  test('good news comes first', () => {
    const oldSafe = { safe: '0xaa', depositWallet: '0xbb', cash: 55, positionCount: 2 };
    const accounts = ['one', 'two'].map((accountId) => ({ accountId }) as LinkedPredictionAccount);
    const items = build({
      arrivals: [{ asset: asset('base:usdc'), arrivedUiAmount: 15, arrivedUsd: 15 }],
      wins,
      orders: [order('1', { expiresAt: new Date(NOW + 2 * HOUR).toISOString() })],
      accounts,
      lockedAccounts: accounts.slice(1),
      oldSafe,
    });
    expect(items).toMatchObject([
      { id: 'arrival-base:usdc', title: '15.00 USDC landed on Base', amount: 15 },
      { id: 'collect-wins', title: '2 calls settled your way', amount: 11.2 },
      { id: 'old-safe', amount: 55 },
      { id: 'expiring-1', title: 'Buy 60 Yes at 42¢', expiresIn: '2h 0m' },
      { id: 'reimport-two', title: 'Polymarket account 2' },
    ]);
    items[0]?.onPress?.();
    expect(handlers.convert).toHaveBeenCalledWith(expect.objectContaining({ assetKey: 'base:usdc' }));
    items[1]?.onPress?.();
    expect(handlers.collect).toHaveBeenCalledWith(wins);
    expect(build({ wins: wins.slice(0, 1) })).toMatchObject([{ title: 'Rain?', amount: 8.2 }]);
  });

  test('amounts are hidden with the balances', () => {
    const items = build({
      arrivals: [{ asset: asset('base:usdc'), arrivedUiAmount: 15, arrivedUsd: 15 }],
      orders: [order('1', { expiresAt: new Date(NOW + 2 * HOUR).toISOString() })],
      isBalanceHidden: true,
    });
    expect(items.map(({ title }) => title)).toEqual(['•••• USDC landed on Base', 'Buy •••• Yes at 42¢']);
  });

  test('money that did not arrive comes before all else, and what merely moves after it', () => {
    const money = (stage: MoneyOnItsWay['stage']) =>
      ({ id: stage, stage, title: 'Cash → Base' }) as MoneyOnItsWay;
    const stages = ['moving', 'unclear', 'undone', 'returned', 'unfinished', 'stuck'] as const;
    const items = build({ wins, moneyOnItsWay: stages.map(money) });
    expect(items.map(({ id }) => id)).toEqual([
      'on-its-way-stuck',
      'on-its-way-unfinished',
      'on-its-way-returned',
      'collect-wins',
      'on-its-way-undone',
      'on-its-way-unclear',
      'on-its-way-moving',
    ]);
    items[0]?.onPress?.();
    expect(handlers.follow).toHaveBeenCalledWith(money('stuck'));
  });

  test('a payout to both sides is no call that came true', () => {
    const question = 'Rain?';
    const win = position('a', { question, status: 'resolved', curPrice: 1, potentialPayout: 10 });
    const tied = { ...win, question: 'Snow?', curPrice: 0.5, potentialPayout: 5 };
    const texts = [[win], [tied], [win, tied]].map((paid) => {
      const [card] = build({ wins: paid });
      return [card?.title, card?.detail];
    });
    expect(texts).toEqual([
      ['Rain?', undefined],
      ['Snow?', 'Payout'],
      ['Rain? · Snow?', 'Payout'],
    ]);
  });

  test.each([
    [DAY, ['1d 0h']],
    [DAY + 1, []],
    [30_000, ['1m']],
    [0, []],
  ])('an order that ends in %d ms', (left, expected) => {
    const orders = [order('1', { expiresAt: new Date(NOW + left).toISOString() })];
    expect(build({ orders }).map(({ expiresIn }) => expiresIn)).toEqual(expected);
  });
});
