import { render, screen } from '@testing-library/react';
import { createMarketSignalShareCard, type MarketSignalShareInput } from '../../cards/marketSignalCard';
import { MarketSignalShareCard } from './MarketSignalShareCard';
import { getOutcomeColor, MARKET_SIGNAL_PALETTE } from './signalPalette';
import { formatSignalChance } from './signalTexts';
import { formatWeeklyMove, getWeeklyMove } from './weeklyMove';

const WEEK = 604_800;
const NOW = 1_780_000_000;

const moveOf = (...points: [age: number, p: number][]) =>
  getWeeklyMove(points.map(([age, p]) => ({ t: NOW - age, p })));

test('a weekly move starts from the last price that is a week old', () => {
  expect(moveOf([WEEK, 0.415], [0, 0.42])).toBe(1);
  expect(moveOf([0, 0.5], [2 * WEEK, 0.1], [WEEK + 1, 0.3], [WEEK - 1, 0.4])).toBe(20);
  expect(moveOf([WEEK, 0.5], [0, 0.498])).toBe(0);
  expect(moveOf([WEEK - 1, 0.4], [0, 0.5])).toBeUndefined();
  expect(moveOf([0, 0.5])).toBeUndefined();
  expect(getWeeklyMove()).toBeUndefined();
  expect([3, 1, 0, -1, -12].map(formatWeeklyMove)).toEqual([
    '▲ 3 pts · 7d',
    '▲ 1 pt · 7d',
    '▲ 0 pts · 7d',
    '▼ 1 pt · 7d',
    '▼ 12 pts · 7d',
  ]);
});

test('yes and no have their own colours, wherever they stand', () => {
  const { yes, no, lime, paper } = MARKET_SIGNAL_PALETTE;
  expect([' Yes', 'NO', 'Spain', 'Spain'].map((label, index) => getOutcomeColor(label, index))).toEqual([
    yes,
    no,
    paper,
    paper,
  ]);
  expect(getOutcomeColor('Spain', 0)).toBe(lime);
  expect([1.2, -0.1, 0.415].map(formatSignalChance)).toEqual(['100%', '0%', '42%']);
});

const history = [
  { t: NOW - WEEK, p: 0.6 },
  { t: NOW, p: 0.7 },
];

function draw(input: Partial<MarketSignalShareInput>) {
  const card = createMarketSignalShareCard({
    question: 'Will it rain?',
    outcomes: [
      { label: 'Yes', probability: 0.7 },
      { label: 'No', probability: 0.3 },
    ],
    ...input,
  });
  const { marketSignal } = card;
  render(
    <MarketSignalShareCard card={{ ...card, marketSignal: marketSignal && { ...marketSignal, history } }} />,
  );
}

const textOf = (name: string) => screen.getByTestId(`share-card.market-signal.${name}`).textContent;

test('the sender’s side is marked, and the other one invites to bet against it', () => {
  draw({ stance: { outcome: 'No', entryPrice: 0.25 } });
  expect(textOf('outcome.0')).toBe('YES▲ 10 pts · 7d70%THINK THEY’RE WRONG? FADE IT →');
  expect(textOf('outcome.1')).toBe('NOMY CALL30%');
  expect(screen.getByText('I’m on No at 25¢. What’s your call?')).toBeTruthy();
});

test('many outcomes are ranked, and half the chances fill a bar', () => {
  const chances = [0.6, 0.25, 0.08, 0.05, 0.02];
  draw({ outcomes: chances.map((probability, index) => ({ label: `Team ${index}`, probability })) });
  expect(textOf('row.0')).toBe('01Team 060%▲ 10 pts · 7d');
  expect(textOf('row.1')).toBe('02Team 125%');
  const widths = [0, 1].map(
    (index) => screen.getByTestId(`share-card.market-signal.bar.${index}`).style.width,
  );
  expect(widths).toEqual(['100%', '50%']);
  expect(screen.getByText('+ 1 more outcome')).toBeTruthy();
});

test('a settled market says how it ended, and nothing of its last week', () => {
  draw({
    status: 'resolved',
    outcomes: [
      { label: 'Yes', probability: 1 },
      { label: 'No', probability: 0 },
    ],
  });
  expect(textOf('outcome.0')).toBe('YES100%');
  expect(screen.getByText('The result: Yes. Make your next call on Nuvra.')).toBeTruthy();
});
