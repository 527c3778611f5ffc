import type { ParsedOutcome } from '@/core/markets/outcomes/marketOutcomes';
import {
  type ComboCandidate,
  getComboModeStateCard,
  getComboModeSwitchLabel,
  getInitialComboSheetMode,
  toComboPickInput,
  toPreviewLeg,
} from './comboMode';

test('the modal opens on the combo once there is one', () => {
  expect([0, 3].map(getInitialComboSheetMode)).toEqual(['buy', 'combo']);
  expect([0, 3].map(getComboModeSwitchLabel)).toEqual(['+ Combo', 'Combo · 3']);
});

test.each([
  ['add', {}, undefined],
  ['replace', {}, 'You already picked another outcome for this event.'],
  ['replace', { existingOutcome: 'Lions' }, 'You already picked Lions for this event.'],
  ['full', { maxLegCount: 4 }, 'Your combo has the maximum 4 legs.'],
  ['full', {}, 'Your combo is full.'],
])('the state "%s" with %j says "%s"', (state, known, message) =>
  expect(getComboModeStateCard({ state, thisOutcome: 'Tigers', ...known })?.message).toBe(message),
);

const outcome: ParsedOutcome = {
  label: 'Yes',
  probability: 0.4,
  price: 2.5,
  tokenId: 'yes',
  noTokenId: 'no',
  conditionId: '0x1',
  comboPositionId: 'combo-yes',
  comboSide: 'YES',
  comboOppositePositionId: 'combo-no',
  comboOppositeSide: 'NO',
  comboCatalogRevision: 'r1',
};
const candidate = (changes: Partial<ComboCandidate> = {}): ComboCandidate => ({
  outcome,
  tokenId: 'yes',
  outcomeLabel: 'Yes',
  eventTitle: 'Will it rain?',
  price: 0.425,
  ...changes,
});

test('the pick is the side that would be bought, and nothing else', () => {
  expect(toComboPickInput(candidate())).toMatchObject({ comboPositionId: 'combo-yes', side: 'YES' });
  expect(toComboPickInput(candidate({ tokenId: 'no' }))).toMatchObject({
    normalOrderTokenId: 'no',
    comboPositionId: 'combo-no',
    side: 'NO',
  });
  const unfit = [
    { tokenId: 'other' },
    { tokenId: '' },
    { outcome: { ...outcome, comboPositionId: undefined } },
    { outcome: { ...outcome, comboCatalogRevision: undefined } },
    { outcome: { ...outcome, conditionId: undefined } },
  ];
  expect(unfit.map((changes) => toComboPickInput(candidate(changes)))).toEqual(unfit.map(() => undefined));
});

test.each([
  ['Yes', 'yes', 'Will Lions win on March 1?', 'Lions to win'],
  ['No', 'no', 'Will Lions win on March 1?', 'Lions not to win'],
  ['Yes', 'yes', 'Will it rain?', 'Yes'],
  ['Over 2.5', 'yes', 'Will Lions win?', 'Over 2.5'],
])('"%s" (%s) of "%s" is "%s" on the ticket', (outcomeLabel, tokenId, marketTitle, text) =>
  expect(toComboPickInput(candidate({ outcomeLabel, tokenId, marketTitle }))?.display.outcomeLabel).toBe(
    text,
  ),
);

test('where a pick comes from tells where to replace it', () => {
  const from = (sourceSurface: string) =>
    toComboPickInput(candidate({ sourceSurface, sourceId: 'one' }))?.display ?? {};
  expect(from('sports')).toMatchObject({ gameId: 'one', marketSlug: undefined });
  expect(from('detail')).toMatchObject({ gameId: undefined, marketSlug: 'one' });
  // Its ids are not those of events.
  expect(from('search')).toMatchObject({ gameId: undefined, marketSlug: undefined });
});

test.each([
  [0.425, '43¢'],
  [undefined, '—'],
])('a price of %s is %s in the preview', (price, text) => {
  const pick = toComboPickInput(candidate({ price }));
  expect(pick && toPreviewLeg(pick).price).toBe(text);
});
