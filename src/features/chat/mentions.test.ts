import {
  currentMentionQuery,
  extractMentionHandles,
  replaceCurrentMention,
  selectedMentionIdsForBody,
  splitMentionText,
} from './mentions';

test.each([
  ['hi @tr', 6, 'tr'],
  ['hi @tr', 5, 't'],
  ['hi @', 4, ''],
  ['hi @tr ', 7, null],
  ['ada@exam', 99, 'exam'],
  ['hi', -1, null],
])('in %j, with the caret at %i, %j is being typed', (text, caret, query) => {
  expect(currentMentionQuery(text, caret)).toBe(query);
});

test.each([
  ['hi @tra there', { start: 7, end: 7 }, 'hi @trader_one  there', 15],
  ['hi there', { start: 3, end: 8 }, 'hi @trader_one ', 15],
])('a picked person takes the place of what was typed in %j', (text, selection, value, caret) => {
  expect(replaceCurrentMention(text, selection, 'trader_one')).toEqual({ value, caret });
});

test('only those who are picked and still mentioned are named, each once', () => {
  const body = '@Ada and @ada, @x. and @j.doe- Thanks @ben...';
  expect(extractMentionHandles(body)).toEqual(['ada', 'j.doe', 'ben']);
  expect(selectedMentionIdsForBody(body, { ADA: '1', ada: '1', ben: '2', carl: '3', 'j.doe': '' })).toEqual([
    '1',
    '2',
  ]);
});

test('mentions are set apart from the text around them, and end after 32 characters', () => {
  expect(splitMentionText('')).toEqual([]);
  expect(splitMentionText(`@${'a'.repeat(40)} hi @ben`)).toEqual([
    { text: '', mention: false },
    { text: `@${'a'.repeat(32)}`, mention: true },
    { text: `${'a'.repeat(8)} hi `, mention: false },
    { text: '@ben', mention: true },
    { text: '', mention: false },
  ]);
});
