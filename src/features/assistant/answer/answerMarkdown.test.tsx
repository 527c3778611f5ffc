import { fireEvent, render, screen } from '@testing-library/react';
import { AnswerMarkdown } from './AnswerMarkdown';
import { closeHalfMarks } from './closeHalfMarks';
import { toPlainText } from './markdownTree';

test('an answer is drawn as text alone, and hands every link over', () => {
  const onLinkPress = jest.fn();
  const text = [
    '## Odds',
    'It is **42%**, says [the venue](https://venue.example/a).',
    '3. third\n4. `fourth`',
    '| Venue | Yes |\n|---|---|\n| One | **42¢** |',
    '<b onclick="x()">raw</b> [run](javascript:alert(1)) <https://news.example>',
  ].join('\n\n');
  const { container } = render(<AnswerMarkdown text={text} onLinkPress={onLinkPress} />);
  expect(container).toHaveTextContent('It is 42%, says the venue.');
  expect(container).toHaveTextContent('3.third4.fourthVenueYesOne42¢');
  expect(container).toHaveTextContent('<b onclick="x()">raw</b> [run](javascript:alert(1))');
  expect(screen.getByRole('heading')).toHaveTextContent('Odds');
  expect(container.querySelectorAll('a, img, b')).toHaveLength(0);
  for (const link of screen.getAllByRole('link')) fireEvent.click(link);
  expect(onLinkPress.mock.calls).toEqual([['https://venue.example/a'], ['https://news.example']]);
});

test.each([
  ['It is **42', 'It is **42**'],
  ['It is **', 'It is'],
  ['It is **42%** and **so ', 'It is **42%** and **so**'],
  ['**One**\n\nTwo', '**One**\n\nTwo'],
  ['Read [how odds', 'Read how odds'],
  ['Read [how odds](https://news.exa', 'Read how odds'],
  ['Read [how odds](https://news.example)', 'Read [how odds](https://news.example)'],
])('while it comes in, "%s" shows no half marks', (text, shown) => {
  expect(closeHalfMarks(text)).toBe(shown);
});

test('a preview is the words alone', () => {
  expect(toPlainText('**Rain?**\n\n- Yes: 42%\n- [No](https://a.example)\n\n|A|B|\n|-|-|\n|1|2|')).toBe(
    'Rain? Yes: 42% No A B 1 2',
  );
});
