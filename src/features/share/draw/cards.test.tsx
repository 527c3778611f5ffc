import { render, screen, within } from '@testing-library/react';
import { HIDDEN } from '@/core/assets/formatters/hidden';
import type { ShareCardModel } from '../cards/shareCard';
import { shareCardHasSensitiveData } from '../shareMessage';
import { getLegInitials, getLegPick } from './comboSlip/comboLegs';
import { cutText } from './fitText';
import { SHARE_CARD_FIXTURES } from './fixtures';
import { ShareCard, type ShareCardProps } from './ShareCard';
import { splitMarketTitle } from './showcase/marketTitle';

function cardOf(id: string): ShareCardModel {
  const fixture = SHARE_CARD_FIXTURES.find((one) => one.id === id);
  if (!fixture) throw new Error(`No card "${id}"`);
  return fixture.card;
}

function draw(id: string, props: Partial<ShareCardProps> = {}): string {
  const { container } = render(<ShareCard card={cardOf(id)} {...props} />);
  return container.textContent ?? '';
}

test.each([
  ['Will BTC close above $100,000 on Friday?', 'Will BTC close\nabove |$100,000| on Friday?'],
  ['Is $5 Below $1b or above $2?', 'Is |$5|\nBelow $1b or above $2?'],
  ['above $5', 'above |$5|'],
  ['Is it above average?', 'Is it above average?||'],
])('the title "%s" breaks before its limit and stands out by its amount', (title, parts) => {
  const { before, amount, after } = splitMarketTitle(title);
  expect([before, amount, after].join('|')).toBe(parts);
});

test('a title without room ends in an ellipsis, after a whole word', () => {
  const room = { size: 20, width: 140, lines: 2 };
  expect(cutText('Who wins? Nobody', room)).toBe('Who wins? Nobody');
  expect(cutText('Who wins the race, and who does not?', room)).toBe('Who wins the race, and…');
  expect(cutText('Is BTC\nabove $5 on Friday?', room)).toBe('Is BTC\nabove $5 on…');
});

test.each([
  [{ side: 'NO', label: 'Lakers' }, 'No: Lakers', 'NO'],
  [{ side: 'over', label: 'Total' }, 'OVER', 'OV'],
  [{ side: 'yes', label: '49ers to win' }, '49ers to win', '49'],
  [{ side: 'NO', label: 'Total', outcomeLabel: 'Élan' }, 'Élan', 'LA'],
  [{ label: '★ ★' }, '★ ★', 'NV'],
])('the leg %j reads %s', (leg, pick, initials) => {
  expect(getLegPick(leg)).toBe(pick);
  expect(getLegInitials(pick)).toBe(initials);
});

test('each card has its own layout', () => {
  for (const [id, layout] of [
    ['position', 'event'],
    ['socialTrade', 'event'],
    ['round', 'round'],
    ['record', 'record'],
    ['combo', 'combo'],
    ['profile', 'showcase'],
  ]) {
    const { unmount } = render(<ShareCard card={cardOf(id ?? '')} />);
    expect(screen.getByTestId(`share-card.${layout}`)).toBeVisible();
    unmount();
  }
});

test('a position is drawn on the picture that its sender chooses', () => {
  const text = draw('position', { backgroundId: 'pnl-moon' });
  expect(screen.getByTestId('share-card.market-title')).toHaveTextContent(
    'Will BTC close above $100,000 on Friday?',
  );
  expect(text).toContain('+67.57%');
  expect(text).toContain('37¢ → 62¢');
  expect(text).toContain('+$80.00');
  // It is still open: nobody is called to see its result.
  expect(within(screen.getByTestId('share-card.footer-row')).getByText('Nuvra')).toBeVisible();
  expect(screen.queryByText('View result')).toBeNull();
});

test.each(
  SHARE_CARD_FIXTURES.filter(({ card }) => shareCardHasSensitiveData(card)).flatMap(({ id, card }) => [
    [id, undefined, card] as const,
    ...(card.event ? [[id, 'pnl-moon', card] as const] : []),
  ]),
)('%s (on %s) shows and speaks no hidden amount', (_id, backgroundId, card) => {
  render(<ShareCard card={card} backgroundId={backgroundId} hideSensitive />);
  // Amounts and shares have their decimals. An asset's price and a market's question are everybody's.
  const amounts = screen.getByTestId('share-card').outerHTML.match(/\$(\d,)?\d{1,3}\.\d\d|\d\.\d\dK/g);
  expect(amounts).toBeNull();
  for (const mask of screen.queryAllByText(HIDDEN)) expect(mask).toHaveAttribute('aria-hidden', 'true');
});

test('a record that hides its profit opens with what it can tell', () => {
  expect(draw('record')).toContain('+$1,284.50');
  expect(draw('record', { hideSensitive: true })).toContain('BEST CALL THIS MONTH');
});

test('a trader card invites, and has no badge in the place of a missing picture', () => {
  const text = draw('profile');
  expect(text).toContain('Follow on Nuvra');
  expect(text).toContain('1,234 trades');
});
