import { type ComboDraftPick, createComboDraftPick } from '../draft/comboPick';
import type { ComboGame, ComboMarket } from '../markets/comboMarkets';
import {
  buildComboShareGameMap,
  createComboShareLegs,
  getComboShareOutcomeLabel,
  getComboSlipFallbackIcon,
} from './comboShareLegs';
import {
  comboCtaCopy,
  e6ToNumber,
  formatCents,
  formatComboReturn,
  formatCurrency,
  formatGameDate,
  formatSignedCurrency,
  getFirstComboKind,
  getQuoteMsLeft,
} from './comboTexts';
import { describeSharedDraft } from './shareDraft';

test.each<[(value: never) => unknown, unknown, unknown]>([
  [formatCents, 0.625, '63c'],
  [formatCents, 0.145, '15c'],
  [formatCents, 45, '45c'],
  [formatCents, 1, '100c'],
  [formatCents, 1.5, '2c'],
  [formatCents, -0.2, '0c'],
  [formatCents, Number.NaN, '-'],
  [formatCurrency, 12.5, '$12.50'],
  [formatCurrency, 999.999, '$1,000.00'],
  [formatCurrency, 1250, '$1.3K'],
  [formatCurrency, 1_000_000, '$1.0M'],
  [formatCurrency, undefined, '-'],
  [formatSignedCurrency, 0, '+$0.00'],
  [formatSignedCurrency, -2500, '-$2.5K'],
  [formatComboReturn, -3.25, '-3.3%'],
  [formatComboReturn, 4, '+4.0%'],
  [formatComboReturn, -0.01, '-0.0%'],
  [formatComboReturn, undefined, '-'],
  [e6ToNumber, '1500000', 1.5],
  [e6ToNumber, '-1', null],
  [e6ToNumber, '1.5', null],
  [e6ToNumber, '', null],
  [formatGameDate, '2026-03-05T12:00:00Z', 'Mar 5'],
  [formatGameDate, null, 'Event'],
  [formatGameDate, 'soon', 'Event'],
])('%p writes %s as %s', (format, value, text) => expect(format(value as never)).toBe(text));

test('a quote has no time left once it is over, and nobody knows how long an unreadable one lasts', () => {
  const now = Date.parse('2026-03-05T12:00:00Z');
  const left = (expiry?: string) => getQuoteMsLeft(expiry, now);
  expect(['2026-03-05T12:00:09Z', '2026-03-05T11:00:00Z', 'soon', undefined].map(left)).toEqual([
    9000,
    0,
    null,
    null,
  ]);
});

test.each([
  ['signing', 'confirmed', 'Opening wallet'],
  ['idle', 'acceptance_unknown', 'Checking status'],
  ['idle', 'quote_ready', 'Sign quote'],
  ['idle', 'signature_expired', 'Re-quote'],
  ['idle', undefined, 'Buy combo'],
])('while %s with the status %s the button says "%s"', (phase, status, label) =>
  expect(comboCtaCopy(phase, status).label).toBe(label),
);

describe('a shared combo', () => {
  const market = (title: string, yes = 'Yes', no = 'No'): ComboMarket => ({
    conditionId: title,
    title,
    kind: 'moneyline',
    outcomes: { yes: { label: yes, indicativePrice: 0.4 }, no: { label: no } },
  });

  test.each([
    ['Will Lions win on March 1?', 'Lions to win', 'Lions not to win'],
    ['will  North End   win', 'North End to win', 'North End not to win'],
    ['Will Lions vs Tigers end in a draw?', 'Draw', 'No draw'],
    ['Lions leading at halftime?', 'Lions leading at halftime', 'Lions not leading at halftime'],
    ['Exact Score: 2 - 1?', 'Exact score 2 - 1', 'Not 2 - 1'],
    ['Will it rain', 'It rain', 'No: It rain'],
  ])('"%s" is "%s" or "%s"', (title, yes, no) => {
    const one = market(title);
    expect([getComboShareOutcomeLabel(one, 'YES'), getComboShareOutcomeLabel(one, 'NO')]).toEqual([yes, no]);
  });

  test('keeps names that say something, and takes event and picture from the game', () => {
    const total = market('Goals?', 'Over 2.5', 'Under 2.5');
    const game: ComboGame = { title: 'Lions vs Tigers', imageUrl: 'game.png', legs: { total: [total] } };
    const legs = createComboShareLegs(
      [
        { market: total, side: 'YES' },
        { market: market('Will it rain?'), side: 'NO' },
      ],
      buildComboShareGameMap([game]),
    );
    expect(legs).toMatchObject([
      {
        label: 'Over 2.5',
        price: '40c',
        eventLabel: 'Lions vs Tigers',
        meta: 'Moneyline',
        iconUrl: 'game.png',
      },
      { label: 'No: It rain', price: '-', eventLabel: undefined, iconUrl: undefined },
    ]);
    expect([getFirstComboKind(game), getFirstComboKind(null)]).toEqual(['total', 'moneyline']);
  });

  test('shows a draft as its ticket does', () => {
    const pick = (conditionId: string, display: Partial<ComboDraftPick['display']>) =>
      createComboDraftPick({
        conditionId,
        normalOrderTokenId: conditionId,
        comboPositionId: conditionId,
        side: 'NO',
        catalogRevision: '1',
        sourceSurface: 'sport',
        display: { marketTitle: 'Will Lions win?', outcomeLabel: 'No', ...display },
      });
    const picks = [pick('a', { eventTitle: 'Lions vs Tigers' }), pick('b', { outcomeLabel: 'Under 2.5' })];
    const figures = { toWin: '$42.00', odds: '4.20x' };
    expect(describeSharedDraft(picks, [0.4, Number.NaN], '10', figures)).toMatchObject({
      title: '2-pick combo',
      legs: [
        { outcomeLabel: 'Lions not to win', price: '40c', eventLabel: 'Lions vs Tigers' },
        { outcomeLabel: 'Under 2.5', price: '-', eventLabel: 'Will Lions win?' },
      ],
      stake: '$10.00',
      estimatedReturn: '$42.00',
      odds: '4.20x',
    });
    expect(describeSharedDraft(picks, [], '', figures).stake).toBe('');
    const question = pick('c', { marketTitle: 'Will it rain in Oslo?' });
    expect(describeSharedDraft([question], [0.4], '', figures).legs).toMatchObject([
      { eventLabel: 'Will it rain in Oslo?', outcomeLabel: 'No' },
    ]);
  });

  test.each([
    ['city rovers', 'CR'],
    ['Lions', 'LI'],
    ['', 'NV'],
  ])('without a picture "%s" is %s', (title, letters) =>
    expect(getComboSlipFallbackIcon(title)).toBe(letters),
  );
});
