import { createComboDraftPick } from '../draft/comboPick';
import { toPreviewLeg } from '../mode/comboMode';
import { getReviewFigures } from './reviewFigures';
import { getComboNotices, getReviewStatus, toReviewLeg } from './reviewRules';

const pick = (outcomeLabel = 'Yes', changes = {}) => ({
  ...createComboDraftPick({
    conditionId: `0x${outcomeLabel}`,
    normalOrderTokenId: 't',
    comboPositionId: 'p',
    side: 'NO',
    catalogRevision: 'r',
    display: { marketTitle: 'Will it rain?', outcomeLabel },
    sourceSurface: 'detail',
  }),
  ...changes,
});

test('no odds and no payout while one pick has no price: the others are a smaller combo', () => {
  const figures = (...prices: unknown[]) => getReviewFigures({ prices, stake: '10', payout: undefined });
  const none = { odds: '-', toWin: '-' };
  expect(figures(0.5, 0.5)).toEqual({ odds: '4.00x', toWin: '$40.00' });
  expect([figures(0.5, 0.5, undefined), figures(0.5, 0.5, 0), figures(0.5)]).toEqual([none, none, none]);
});

test('a quote is shown as it is signed, whatever the live prices say', () =>
  expect(getReviewFigures({ prices: [undefined, 0.9], stake: '10', payout: '1234.564' })).toEqual({
    odds: '123.5x',
    toWin: '$1,234.56',
  }));

test('a combo that may have been bought is not priced anew', () => {
  const figures = (status: string) =>
    getReviewFigures({ prices: [0.5, 0.5], stake: '10', payout: undefined, status });
  expect(figures('acceptance_unknown')).toEqual({ odds: '-', toWin: '-' });
  expect(figures('quote_expired')).toEqual(figures('created'));
  expect(figures('created')).toEqual({ odds: '4.00x', toWin: '$40.00' });
});

test('a leg names its side only where the outcome does not, and says what is wrong', () => {
  expect(toReviewLeg(pick(' yes '), 0.55, {})).toMatchObject({
    sideLabel: 'NO',
    price: '55c',
    issue: undefined,
  });
  expect(toReviewLeg(pick('Lions', { availability: 'unknown' }), undefined, {})).toMatchObject({
    sideLabel: undefined,
    price: '-',
    issue: 'This pick could not be validated.',
  });
});

test('the side of a pick that is named with its question stands apart, where nothing cuts it off', () => {
  const rain = pick('Will it rain? — No');
  const named = { outcome: 'Will it rain?', sideLabel: 'NO' };
  expect([toReviewLeg(rain, 0.55, {}), toPreviewLeg(rain)]).toMatchObject([named, named]);
});

test.each([
  ['unknown', ['unknown', 'unknown'], 'Combo eligibility could not be checked. Try again.'],
  ['unknown', ['unknown', 'removed'], 'Replace or remove the marked picks to go on.'],
  ['invalid', ['unknown', 'eligible'], 'Replace or remove the marked picks to go on.'],
])('picks of a draft that is %s and %j are not all to be replaced', (validationStatus, states, line) => {
  const picks = states.map((availability) => ({ availability }));
  expect(getReviewStatus({ status: undefined, stake: '10', validationStatus, picks })).toBe(line);
});

test('what stands beside a pick is not said again above the ticket', () => {
  const issue = (message: string, ...conditionIds: string[]) => ({ code: 'X', message, conditionIds });
  const removed = pick('Lions', { availability: 'removed', availabilityMessage: 'Gone.' });
  const issues = [
    issue('Gone.', removed.conditionId),
    issue('They clash.', '0x1'),
    issue('They clash.', '0x2'),
  ];
  expect(getComboNotices(issues, [removed, pick()])).toEqual(['They clash.']);
});
