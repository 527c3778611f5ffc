/*
 * Checks the launcher's state and label, and the route that replaces a pick, each with a table of
 * cases run through one assertion. The cases also fix the order in which the launcher's rules
 * apply.
 */
import { getComboLauncherModel, getComboPickReplacementRoute } from './comboLauncher';
import { type ComboDraftPick, createComboDraftPick } from './comboPick';

const draft = (
  availability: string,
  validationStatus = 'valid',
  pendingExecutionId: string | null = null,
) => {
  // Splitting '' would give one empty entry and so a count of 1, but an empty draft must count 0.
  const pickAvailability = availability === '' ? [] : availability.split(' ');
  return { pickCount: pickAvailability.length, pickAvailability, validationStatus, pendingExecutionId };
};

// One eligible pick marked 'invalid' still asks for another, while two marked so go to 'fix'.
test.each([
  [draft('', 'valid', 'e1'), 'pending', 'Combo pending'],
  [draft(''), 'hidden', null],
  [draft('eligible', 'invalid'), 'continue', 'Combo · 1 pick · Add 1 more'],
  [draft('eligible', 'unknown'), 'fix', 'Combo · Fix picks'],
  [draft('removed', 'idle'), 'fix', 'Combo · Fix picks'],
  [draft('eligible eligible', 'invalid'), 'fix', 'Combo · Fix picks'],
  [draft('eligible eligible', 'idle'), 'review', 'Combo · 2 picks · Review'],
])('%j is "%s"', (input, state, label) => expect(getComboLauncherModel(input)).toEqual({ state, label }));

// The first case has both a game and a market, so it shows that gameId goes before marketSlug.
test.each<[Partial<ComboDraftPick['display']>, string, string]>([
  [{ gameId: 'nba/1', marketSlug: 'rain' }, 'detail', '/sports/game/nba%2F1'],
  [{ marketSlug: 'rain?' }, 'detail', '/prediction/rain%3F'],
  [{}, 'sport', '/(tabs)/sports'],
  [{}, 'sports', '/(tabs)/sports'],
  [{}, 'ask_nuvra', '/(tabs)/prediction'],
])('a pick with %j from "%s" is replaced at %s', (display, sourceSurface, route) => {
  const pick = createComboDraftPick({
    conditionId: 'c',
    normalOrderTokenId: 't',
    comboPositionId: 'p',
    side: 'YES',
    catalogRevision: 'r',
    display: { marketTitle: 'Rain?', outcomeLabel: 'Yes', ...display },
    sourceSurface,
  });
  expect(getComboPickReplacementRoute(pick)).toBe(route);
});
