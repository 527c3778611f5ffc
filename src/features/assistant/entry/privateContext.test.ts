import {
  buildSportsGameAskParams,
  buildUpDownRoundAskParams,
  canAttachPredictionPositionToAsk,
  clearAskNuvraPrivateContext,
  consumeAskNuvraPrivateContext,
  createPredictionPositionAskEntry,
} from './privateContext';

const conditionId = `0x${'aB'.repeat(32)}`;
const position = {
  question: 'Will it rain?',
  outcomeLabel: 'Yes',
  platform: 'polymarket',
  conditionId,
  tokenId: '123',
  outcomeIndex: 0,
} as const;
const combo = { ...position, isCombo: true, comboPositionId: 'c1', tokenId: undefined };

const tokenFor = (account: string | number = 7) =>
  createPredictionPositionAskEntry(position, account)?.contextToken;

beforeEach(() => void jest.useFakeTimers());
afterEach(() => void jest.useRealTimers());

test('a position is handed over once, to its own account, within five minutes', () => {
  const token = tokenFor();
  const context = {
    kind: 'position',
    platform: 'polymarket',
    positionId: `polymarket:${conditionId}:0`,
    conditionId,
    outcomeTokenId: '123',
    label: 'Will it rain? · Yes',
    private: true,
  };
  expect(consumeAskNuvraPrivateContext(token, '7')).toEqual(context);
  expect(consumeAskNuvraPrivateContext(token, '7')).toBeNull();

  const stolen = tokenFor();
  expect(consumeAskNuvraPrivateContext(stolen, 8)).toBeNull();
  expect(consumeAskNuvraPrivateContext(stolen, 7)).toBeNull();

  const [inTime, late, cleared] = [tokenFor(), tokenFor(), tokenFor()];
  clearAskNuvraPrivateContext(cleared);
  jest.advanceTimersByTime(300_000);
  expect(consumeAskNuvraPrivateContext(cleared, 7)).toBeNull();
  expect(consumeAskNuvraPrivateContext(inTime, 7)).toEqual(context);
  jest.advanceTimersByTime(1);
  expect(consumeAskNuvraPrivateContext(late, 7)).toBeNull();

  const nine = Array.from({ length: 9 }, () => tokenFor());
  expect(nine.map((one) => consumeAskNuvraPrivateContext(one, 7) !== null)).toEqual([
    false,
    ...Array(8).fill(true),
  ]);
});

test.each([
  ['a position', position, true],
  ['a combo', combo, true],
  ['a combo without its id', { ...combo, comboPositionId: ' ' }, false],
  ['another platform', { ...position, platform: 'hyperliquid' }, false],
  ['a third outcome', { ...position, outcomeIndex: 2 }, false],
  ['a token id with a letter', { ...position, tokenId: '12a' }, false],
  ['a short condition id', { ...position, conditionId: '0xab' }, false],
  ['a label that is too long', { ...position, question: 'x'.repeat(240) }, false],
] as const)('%s can be asked about: %#', (_, asked, isPossible) => {
  expect(canAttachPredictionPositionToAsk(asked, 7)).toBe(isPossible);
  expect(canAttachPredictionPositionToAsk(asked, undefined)).toBe(false);
  expect(createPredictionPositionAskEntry(asked, 7) !== null).toBe(isPossible);
});

test('games and rounds go into the route, if all that names them is there', () => {
  const contextNonce = String(Date.now());
  expect(buildSportsGameAskParams({ gameId: ' g1 ', label: 'A vs B', slug: ' ' })).toEqual({
    contextKind: 'sports_game',
    contextNonce,
    gameId: 'g1',
    label: 'A vs B',
  });
  expect(buildSportsGameAskParams({ gameId: 'g1', label: 'x'.repeat(241) })).toBeNull();
  const round = { slug: 'btc-1h', asset: 'BTC', timeframe: '1h', label: 'BTC up or down' };
  expect(buildUpDownRoundAskParams(round)).toEqual({ contextKind: 'up_down_round', contextNonce, ...round });
  expect(buildUpDownRoundAskParams({ ...round, timeframe: undefined })).toBeNull();
});
