import type { PredictionPosition } from '@/core/positions/predictionPosition';
import { getPositionPresentation, positionMoney } from '@/core/positions/presentation';
import { t } from '@/ui/language';
import type { PositionActions } from '../actions/positionActions';
import { getCallEnd, getCallHeadline, getCollectThere } from './callTexts';
import { getListRowAction, getListRowModel } from './listRow';

const OPEN: PredictionPosition = {
  id: 'mpc:1',
  platform: 'polymarket',
  marketId: 'rain',
  question: 'Rain?',
  outcomeLabel: 'Yes',
  status: 'open',
  size: 12.5,
  avgPrice: 0.4,
  curPrice: 0.6,
  stake: 5,
  potentialPayout: 7.5,
  pnl: 2.5,
  pnlPercent: 50,
};
const RESOLVED = { status: 'resolved', redeemable: true, conditionId: '0x1' } as const;
const WON = { ...OPEN, ...RESOLVED, curPrice: 1, potentialPayout: 12.5 };
const LOST = { ...OPEN, ...RESOLVED, curPrice: 0, potentialPayout: 0 };
/** Nobody won: each share pays 30¢ and cost 40¢. */
const SETTLED = { ...WON, curPrice: 0.3, potentialPayout: 3.75 };
const COMBO = { ...OPEN, isCombo: true, comboLegsTotal: 3, comboLegs: [{ status: 'RESOLVED_WIN' }] };

/** What the hook would say of the position, as far as rows read it. */
function actionsFor(position: PredictionPosition, changes: Partial<PositionActions> = {}): PositionActions {
  const displayEvidence = getPositionPresentation(position);
  const isSettledWinner = position.status !== 'open' && position.potentialPayout > 0.01;
  const labels = { redemptionActionLabel: isSettledWinner ? 'Collect $12.50' : 'Clear' };
  const valueDisplay = positionMoney(displayEvidence.value);
  return { displayEvidence, valueDisplay, isSettledWinner, ...labels, ...changes } as PositionActions;
}

test.each<[string, PredictionPosition, object]>([
  [
    'an open one',
    OPEN,
    { ownership: '12.5 shares · avg 40¢', value: '$7.50', result: '+$2.50', resultTone: 'positive' },
  ],
  ['a cheap one', { ...OPEN, size: 462, avgPrice: 0.026 }, { ownership: '462 shares · avg 2.6¢' }],
  [
    'one that is closed and not decided',
    { ...OPEN, status: 'pending_redemption' },
    { title: 'Rain?', value: '$7.50', result: '+$2.50' },
  ],
  ['a lost one', LOST, { title: 'Rain?', value: '−$5.00', valueTone: 'negative', result: 'Loss' }],
  [
    'a won game',
    { ...WON, question: 'Spring Open WTA: Ada vs. Bea', outcomeLabel: 'Ada' },
    {
      title: 'Ada',
      opponent: 'Bea',
      eventLabel: 'Spring Open · WTA',
      winningOutcome: 'Ada · Won',
      value: '$12.50',
      result: 'Payout',
      resultTone: 'label',
    },
  ],
  [
    'one without figures',
    { ...OPEN, curPrice: undefined, valueUnavailable: true },
    { value: '—', result: '—', resultTone: 'neutral' },
  ],
  [
    'a decided one of unknown worth',
    { ...WON, curPrice: undefined, valueUnavailable: true },
    { title: 'Rain?', value: '—', result: '—' },
  ],
  [
    'one of unknown size',
    { ...OPEN, size: undefined, avgPrice: undefined, valueUnavailable: true, costUnavailable: true },
    { ownership: '— shares · avg —', value: '—', result: '—' },
  ],
  [
    'a partly won combo',
    { ...COMBO, comboStatus: 'PARTIAL' },
    { outcome: 'Partly decided', ownership: '1 of 3 picks won', accountLabel: undefined },
  ],
  ['a combo without a status', COMBO, { outcome: '1 of 3 picks won' }],
  [
    'one of a linked account',
    {
      ...OPEN,
      predictionAccount: { kind: 'linked', label: 'Account 2' } as PredictionPosition['predictionAccount'],
    },
    { accountLabel: 'Account 2' },
  ],
])('the row of %s', (_, position, expected) => {
  expect(getListRowModel(position, actionsFor(position), false, t)).toMatchObject(expected);
});

test('nobody is named winner of a market that paid both sides', () => {
  const row = getListRowModel(SETTLED, actionsFor(SETTLED), false, t);
  expect(row).toMatchObject({ value: '$3.75', result: 'Payout' });
  expect(row).not.toHaveProperty('winningOutcome');
});

test('a row offers one thing at most, in few words', () => {
  const labelOf = (position: PredictionPosition, changes: Partial<PositionActions>) =>
    getListRowAction(position, actionsFor(position, changes), t)?.label;
  expect(labelOf(WON, { canRedeem: true })).toBe('Collect');
  expect(labelOf(LOST, { canRedeem: true })).toBe('Clear');
  expect(labelOf(WON, { canRedeem: true, isRedeeming: true, redemptionPhaseLabel: 'Signing…' })).toBe(
    'Signing…',
  );
  expect(labelOf(OPEN, { canSell: true })).toBe('Sell');
  expect(labelOf(COMBO, { canComboSell: true })).toBe('Sell');
  expect(labelOf(OPEN, {})).toBeUndefined();
});

const NOW = Date.parse('2026-03-01T12:00:00Z');

test.each<[string, PredictionPosition, string]>([
  ['open', OPEN, 'Pays $12.50 if Yes'],
  [
    'on the No of one answer among several',
    { ...OPEN, outcomeLabel: 'No change · No' },
    'Pays $12.50 if the answer to “No change” is No',
  ],
  ['closed, not decided', { ...OPEN, status: 'pending_redemption' }, 'Pays $12.50 if Yes'],
  ['decided a moment ago', { ...WON, status: 'pending_redemption' }, 'Won $12.50'],
  ['won', WON, 'Won $12.50'],
  ['lost', LOST, 'Lost $5.00'],
  ['lost at an unknown price', { ...LOST, stake: 0, costUnavailable: true }, 'Lost'],
  ['paid in part', SETTLED, 'Settled'],
  ['decided, its worth unknown', { ...WON, curPrice: undefined, valueUnavailable: true }, 'Decided'],
])('a call that is %s', (_, position, headline) => {
  expect(getCallHeadline(position, false, t)).toBe(headline);
  expect(getCallHeadline(position, true, t)).not.toMatch(/\$/);
});

test('a win in a linked account says where it is collected', () => {
  const linked = { kind: 'linked' } as PredictionPosition['predictionAccount'];
  const says = [WON, SETTLED, LOST, OPEN].flatMap((position) => [
    getCollectThere({ ...position, predictionAccount: linked }, t),
    getCollectThere(position, t),
  ]);
  const there = expect.stringContaining('Polymarket’s own site');
  const nothing = undefined;
  expect(says).toEqual([there, nothing, there, nothing, nothing, nothing, nothing, nothing]);
});

test.each<[PredictionPosition, object]>([
  [
    { ...OPEN, placedAt: '2026-03-05T12:00:00Z' },
    { ends: 'Mar 5', ended: false },
  ],
  [
    { ...OPEN, placedAt: '2026-02-05T12:00:00Z' },
    { ends: 'Feb 5', ended: true },
  ],
  [
    { ...WON, placedAt: '2026-03-05T12:00:00Z' },
    { ends: 'Early', ended: true },
  ],
  [OPEN, { ends: '—', ended: false }],
])('when a market ends', (position, end) => {
  expect(getCallEnd(position, NOW, t)).toEqual(end);
});
