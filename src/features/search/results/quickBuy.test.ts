import type { QuickOutcome } from '../answers/searchRecords';
import { aResult } from '../answers/searchRecords.fixture';
import { getOutcomeFigure } from './outcomeFigure';
import { buildQuickBuyPayload } from './quickBuy';

const no: QuickOutcome = {
  id: 'o',
  label: 'No',
  price: 0.4,
  tokenId: 'no',
  noTokenId: 'yes',
  conditionId: '0xc',
};
const round = aResult({ type: 'up_or_down_market', platform: 'up_or_down' });

test.each([
  [aResult(), no, { platform: 'polymarket', outcome: { probability: 0.4, price: 2.5 } }],
  [aResult(), { ...no, marketId: '123' }, { marketId: 123 }],
  [aResult(), { ...no, marketId: '0x12' }, { marketId: undefined }],
  [round, no, { platform: 'polymarket', shareProductLabel: 'Up or Down' }],
  [aResult({ platform: 'Polymarket' }), no, { platform: 'polymarket' }],
  [aResult({ platform: 'up-or-down' }), no, { platform: 'polymarket' }],
])('an outcome is bought as what it is %#', (row, outcome, expected) => {
  expect(buildQuickBuyPayload(row, outcome)).toMatchObject({ side: 'YES', tokenId: 'no', ...expected });
});

test('whoever switches sides in the modal sees the name of the other team', () => {
  const owls = { ...no, label: 'Owls' };
  const elks = { ...owls, id: 'e', label: 'Elks', tokenId: 'yes', noTokenId: 'no' };
  const row = aResult({ quickOutcomes: [elks, owls] });
  expect(buildQuickBuyPayload(row, owls)?.outcome.oppositeLabel).toBe('Elks');
  expect(
    buildQuickBuyPayload(aResult({ quickOutcomes: [owls] }), owls)?.outcome.oppositeLabel,
  ).toBeUndefined();
});

test('without its token or its condition the row is opened instead', () => {
  const lacking = [
    { ...no, tokenId: undefined },
    { ...no, conditionId: undefined, marketId: '123' },
  ];
  expect(lacking.map((outcome) => buildQuickBuyPayload(aResult(), outcome))).toEqual([undefined, undefined]);
  expect(buildQuickBuyPayload(aResult({ platform: 'hyperliquid' }), no)).toBeUndefined();
});

test.each([
  [{ price: 0.62 }, undefined, '62¢'],
  [{ price: 62, probability: 0.6 }, undefined, '60¢'],
  [{ price: 0.285 }, undefined, '29¢'],
  [{}, undefined, undefined],
  [{ price: 0.1 }, 0.7, '70¢'],
])('%j with the live price %s costs %s', (outcome, live, figure) => {
  expect(getOutcomeFigure(outcome, live)).toBe(figure);
});
