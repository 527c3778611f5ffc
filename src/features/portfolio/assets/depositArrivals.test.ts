import { type ConvertibleAsset, toKeptKey } from '@/features/transfers/convert/convertibleAssets';
import { arrivalDismissKey, detectDepositArrivals, snapshotAssets } from './depositArrivals';

/** An asset at a price; without one when it is undefined. */
const holding = (uiAmount: number, price?: number): ConvertibleAsset => ({
  assetKey: 'base:0xab',
  address: '0xAb',
  chainID: 'base',
  chainLabel: 'Base',
  relayChainId: 8453,
  symbol: 'TKN',
  name: 'Token',
  decimals: 6,
  quantityRaw: String(Math.round(uiAmount * 1e6)),
  uiAmount,
  valueUsd: price === undefined ? undefined : uiAmount * price,
  isNative: false,
});

test.each<[string, ConvertibleAsset[] | undefined, ConvertibleAsset, [number, number?] | undefined]>([
  ['before any visit', undefined, holding(25, 1), undefined],
  ['a first deposit', [], holding(25, 1), [25, 25]],
  ['more than last time', [holding(10, 1)], holding(25, 1), [15, 15]],
  ['less than last time', [holding(25, 1)], holding(10, 1), undefined],
  [
    'the same amount, written differently',
    [holding(0.3)],
    { ...holding(0.3), uiAmount: 0.1 + 0.2 },
    undefined,
  ],
  ['a small amount of a dear coin', [holding(0.1, 3000)], holding(0.106, 3000), [0.006, 18]],
  ['half a dollar', [holding(10, 1)], holding(10.5, 1), undefined],
  ['exactly a dollar', [holding(10.1, 1)], holding(11.1, 1), [1, 1]],
  ['more of a token without a price', [holding(10)], holding(10.004), [0.004]],
])('%s', (_, before, now, arrived) => {
  const found = detectDepositArrivals(before && snapshotAssets(before), [now], new Set());
  expect(found.map((one) => [Number(one.arrivedUiAmount.toFixed(6)), one.arrivedUsd])).toEqual(
    arrived ? [[arrived[0], arrived[1]]] : [],
  );
});

/** Dollars of one kind: in the wallet, beside a cash-out and transfers. */
interface Held {
  rest?: number;
  kept?: number;
  underWay?: number;
  brought?: number;
  isCashOutSold?: boolean;
}

const list = ({ rest = 0, kept = 0 }: Held) => [
  ...(rest > 0 ? [holding(rest, 1)] : []),
  ...(kept > 0 ? [{ ...holding(kept, 1), assetKey: toKeptKey(holding(1).assetKey) }] : []),
];
const transfersOf = ({ underWay = 0, brought = 0, isCashOutSold }: Held) => {
  const { assetKey } = holding(1);
  return { underWay: { [assetKey]: underWay }, brought: { [assetKey]: brought }, isCashOutSold };
};
const seen = (held: Held) => snapshotAssets(list(held), transfersOf(held));

test('a dismissal holds until the balance changes again', () => {
  const dismissed = new Set([arrivalDismissKey(holding(25, 1))]);
  const arrivals = (now: ConvertibleAsset) => detectDepositArrivals({}, [now], dismissed);
  expect(arrivals(holding(25, 1))).toEqual([]);
  expect(arrivals(holding(26, 1))).toHaveLength(1);
});

test.each<[string, before: Held, now: Held, number[]]>([
  ['a withdrawal lands, and a cash-out puts some aside', {}, { rest: 50, kept: 100, brought: 50 }, []],
  ['a deposit comes while a conversion is delivered', { underWay: 100 }, { rest: 25, brought: -100 }, [25]],
  ['a conversion has not left yet', { rest: 100 }, { rest: 100, underWay: 100 }, []],
  ['a conversion comes back', { underWay: 100 }, { rest: 100 }, []],
  ['a deposit comes once a cash-out has left', { kept: 100 }, { rest: 25, isCashOutSold: true }, [25]],
])('when %s', (_, before, now, arrived) => {
  const found = detectDepositArrivals(seen(before), list(now), new Set(), transfersOf(now));
  const ofRest = found.filter(({ asset }) => asset.assetKey === holding(1).assetKey);
  expect(ofRest.map((one) => one.arrivedUsd)).toEqual(arrived);
});

test.each<[string, before: [rest: number, kept: number], now: [rest: number, kept: number], number[]]>([
  ['what it has brought', [50, 0], [50, 100], []],
  ['a deposit meanwhile', [50, 100], [75, 100], [25]],
  ['what it gives back', [50, 100], [150, 0], []],
  ['what it takes of the rest', [200, 0], [100, 100], []],
  ['what has left for the bank', [50, 100], [50, 0], []],
])('beside a cash-out: %s', (_, before, now, arrived) => {
  const { assetKey } = holding(1);
  const hold = ([rest, kept]: [number, number]) => [
    holding(rest, 1),
    ...(kept > 0 ? [{ ...holding(kept, 1), assetKey: toKeptKey(assetKey) }] : []),
  ];
  const found = detectDepositArrivals(snapshotAssets(hold(before)), hold(now), new Set());
  const ofRest = found.filter(({ asset }) => asset.assetKey === assetKey);
  expect(ofRest.map((one) => one.arrivedUsd)).toEqual(arrived);
});
