import { parseDepositIntent, parseDepositIntentStatus, parseDepositIntents } from './depositIntent';

const intent = {
  id: 'intent-a',
  userId: 'ada',
  destination: 'polymarket',
  assetKind: 'cash',
  assetSymbol: 'USDC',
  assetName: 'USD Coin',
  provider: 'polymarket-bridge',
  routeId: 'route-1',
  originChainId: '8453',
  originNetworkName: 'Base',
  originAddressFamily: 'evm',
  originCurrency: '0x833589fcd6edb6e08f4c7c32d4f71b54bda02913',
  originDecimals: 6,
  depositAddress: '0xAbCd000000000000000000000000000000000001',
  destinationAddress: '0xEf00000000000000000000000000000000000002',
  status: 'waiting',
  warnings: [],
  createdAt: '2026-01-02T03:04:05.000Z',
  updatedAt: '2026-01-02T03:04:05.000Z',
};
const receipt = {
  ...intent,
  id: 'receipt-1',
  recordKind: 'transfer',
  status: 'detected',
  amount: '25000000',
};
const route = {
  id: 'route-1',
  monitoring: 'watching',
  nextCheckAt: '2026-01-02T03:05:05Z',
  unattributedCount: 0,
};
const answer = {
  intent,
  status: 'waiting',
  route,
  transfers: [receipt],
  settlementAttribution: 'unverified',
};

const without = (record: object, field: string) =>
  Object.fromEntries(Object.entries(record).filter(([name]) => name !== field));

test('an intent passes with the least and the most that is allowed', () => {
  const accepted = [
    { originDecimals: 0 },
    { originDecimals: 36 },
    { amount: '0' },
    { recordKind: 'attempt' },
    { warnings: ['Send USDC only'] },
    { anythingElse: { stays: true } },
  ];
  for (const changes of accepted) {
    expect(parseDepositIntent({ ...intent, ...changes })).toEqual({ ...intent, ...changes });
  }
});

test('null counts as missing, and a token without a name goes by its symbol', () => {
  const { warnings: _, ...sparse } = { ...intent, assetName: 'USDC' };
  const nulls = { amount: null, recordKind: null, assetName: null, warnings: null, completedAt: null };
  expect(parseDepositIntent({ ...sparse, ...nulls })).toEqual({ ...sparse, warnings: [] });
});

test.each<[string, unknown]>([
  ['nothing', null],
  ['a missing deposit address', without(intent, 'depositAddress')],
  ['a blank symbol', { ...intent, assetSymbol: '   ' }],
  ['a chain id that is a number', { ...intent, originChainId: 8453 }],
  ['an unknown destination', { ...intent, destination: 'savings' }],
  ['an unknown provider', { ...intent, provider: 'somebody' }],
  ['an unknown address family', { ...intent, originAddressFamily: 'xrp' }],
  ['an unknown status', { ...intent, status: 'done' }],
  ['37 decimals', { ...intent, originDecimals: 37 }],
  ['half a decimal', { ...intent, originDecimals: 6.5 }],
  ['decimals as text', { ...intent, originDecimals: '6' }],
  ['a warning that is a number', { ...intent, warnings: [1] }],
  ['a date that is none', { ...intent, createdAt: 'yesterday' }],
  ['a fractional amount', { ...intent, amount: '1.5' }],
  ['an empty amount', { ...intent, amount: '' }],
])('an intent with %s is refused', (_, damaged) => {
  expect(() => parseDepositIntent(damaged)).toThrow('Invalid deposit response');
  expect(() => parseDepositIntents([damaged])).toThrow('Invalid deposit response');
  expect(parseDepositIntents([damaged, intent])).toEqual([intent]);
});

test('a list that is none is refused', () => {
  expect(() => parseDepositIntents(undefined)).toThrow('Invalid deposit list');
});

test('a status answer keeps everything that came with it', () => {
  expect(parseDepositIntentStatus(answer, 'intent-a')).toEqual(answer);
  const { transfers: _, route: __, ...short } = answer;
  expect(parseDepositIntentStatus(short, 'intent-a')).toEqual(short);
});

test('letter case tells two addresses apart only where it means something', () => {
  const withReceipt = (own: object, received: object) => () =>
    parseDepositIntentStatus(
      { ...answer, intent: { ...intent, ...own }, transfers: [{ ...receipt, ...received }] },
      'intent-a',
    );
  expect(withReceipt({}, { depositAddress: intent.depositAddress.toLowerCase() })).not.toThrow();
  expect(withReceipt({}, { destinationAddress: intent.destinationAddress.toUpperCase() })).not.toThrow();
  expect(withReceipt({ depositAddress: 'SoLaNa1' }, { depositAddress: 'SoLaNa1' })).not.toThrow();
  expect(withReceipt({ depositAddress: 'SoLaNa1' }, { depositAddress: 'solana1' })).toThrow(
    'Deposit receipts do not belong to this route',
  );
});

const OTHER_REQUEST = 'Deposit status does not match this request';
const MONITORING = 'Invalid deposit monitoring response';
const FOREIGN_RECEIPT = 'Deposit receipts do not belong to this route';

test.each<[string, object, string]>([
  ['no intent', { intent: undefined }, 'Invalid deposit response'],
  ['another intent', { intent: { ...intent, id: 'intent-b' } }, OTHER_REQUEST],
  ['another status than its intent', { status: 'completed' }, OTHER_REQUEST],
  ['another route', { route: { ...route, id: 'route-2' } }, MONITORING],
  ['a route although the intent has none', { intent: without(intent, 'routeId') }, MONITORING],
  ['unknown monitoring', { route: { ...route, monitoring: 'asleep' } }, MONITORING],
  ['half a deposit', { route: { ...route, unattributedCount: 1.5 } }, MONITORING],
  ['an unreadable last check', { route: { ...route, lastCheckedAt: 'yesterday' } }, MONITORING],
  ['transfers that are none', { transfers: {} }, 'Invalid deposit receipts'],
  ['a damaged transfer', { transfers: [{ ...receipt, amount: 25 }] }, 'Invalid deposit response'],
  ['a transfer that is an attempt', { transfers: [{ ...receipt, recordKind: 'attempt' }] }, FOREIGN_RECEIPT],
  ['a transfer of another person', { transfers: [{ ...receipt, userId: 'eve' }] }, FOREIGN_RECEIPT],
  ['a transfer to another address', { transfers: [{ ...receipt, depositAddress: '0x1' }] }, FOREIGN_RECEIPT],
  [
    'a transfer credited elsewhere',
    { transfers: [{ ...receipt, destinationAddress: '0x1' }] },
    FOREIGN_RECEIPT,
  ],
])('a status answer with %s is refused', (_, changes, message) => {
  expect(() => parseDepositIntentStatus({ ...answer, ...changes }, 'intent-a')).toThrow(message);
});
