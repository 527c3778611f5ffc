import { buildUsernameCandidates, getXUsernameSuggestion, normalizeUsernameInput } from './usernames';

test.each([
  ['@Alpha_Desk', 'alpha_desk'],
  ['fourteen_chars', 'fourteen_c'],
  ['a.b-c 김', 'abc'],
  ['Lucía Pérez', 'luciaperez'],
  ['IŞIL Güneş', 'isilgunes'],
  ['Işıl Øst', 'isilost'],
])('typing %s gives %s', (typed, name) => {
  expect(normalizeUsernameInput(typed)).toBe(name);
});

test.each([
  ['Alpha_Desk', 'alpha_desk'],
  ['alpha.desk', ''],
  ['longer_than_ten', ''],
  ['ab', ''],
  [undefined, ''],
])('the X name %s suggests "%s"', (handle, name) => {
  expect(getXUsernameSuggestion(handle)).toBe(name);
});

test.each([
  ['@Market.Maker_99', '', 'marketmake marketma_x marketmak1 marketmak2 marketmak3 marketmak4'],
  ['ab', '', 'ab_x ab1 ab2 ab3 ab4'],
  ['ab', 'ab2', 'ab_x ab1 ab3 ab4'],
  ['a', '', 'a_x'],
  ['', '', ''],
])('names like "%s" without "%s": %s', (seed, excluded, names) => {
  expect(buildUsernameCandidates(seed, excluded).join(' ')).toBe(names);
});
