import { findStance, withWholePercents } from './shareMarket';

const held = (outcome: string, shares: number, side: 'YES' | 'NO' = 'YES') => ({
  outcome,
  position: { shares, side, avgPrice: 0.4 },
});

test.each([
  ['a Yes/No market', true, [held('No', 5, 'NO')], 'No'],
  ['several answers', false, [held('Yes', 5, 'NO'), held('No', 5)], 'No'],
  ['shares that are gone', true, [held('Yes', 0)], undefined],
  ['nothing held', true, [], undefined],
])('the sender’s own pick: %s', (_name, hasBinaryYesNo, holdings, expected) => {
  const stance = findStance({
    outcomes: [{ label: 'Yes' }, { label: 'No' }],
    hasBinaryYesNo,
    getOutcomePosition: ({ label }: { label: string }) =>
      holdings.find(({ outcome }) => outcome === label)?.position,
  } as never);
  expect(stance).toEqual(expected && { outcome: expected, entryPrice: 0.4 });
});

test('Yes and No add up to 100 %', () => {
  const [yes, no] = [{ probability: 0.515 }, { probability: 0.485 }];
  const shared = withWholePercents({ outcomes: [yes, no], yesOutcome: yes } as never);
  expect(shared.map(({ probability }) => Math.round(probability * 100))).toEqual([52, 48]);
});
