import { fireEvent, render, screen } from '@testing-library/react';
import { createPredictionPositionShareCard, type PositionShareInput } from '../../cards/positionCard';
import type { ShareCardModel } from '../../cards/shareCard';
import { createSocialTradeShareCard } from '../../cards/socialTradeCard';
import { withoutPrivateValues } from '../../cards/withoutPrivateValues';
import { EventShareCard } from './EventShareCard';
import { getEventChartPoints, getEventPlot } from './eventChart';
import { PosterProfileRow } from './PosterProfileRow';
import { getPosterCashbackLabel, getPosterReferralBenefit } from './posterReferral';

const DAY = 86_400;
const START = 1_780_000_000;

test('a chart is drawn from valid prices, one for each moment', () => {
  const points = [
    { t: 30, p: 0.3 },
    { t: 10, p: 0 },
    { t: 20, p: 0.2 },
    { t: 20, p: 1 },
    { t: 0, p: 0.5 },
    { t: -1, p: 0.5 },
    { t: Number.NaN, p: 0.5 },
    { t: 40, p: Number.NaN },
    { t: 50, p: 1.01 },
    { t: 60, p: -0.01 },
  ];
  expect(getEventChartPoints(points)).toEqual([
    { t: 10, p: 0 },
    { t: 20, p: 1 },
    { t: 30, p: 0.3 },
  ]);
  expect(getEventChartPoints()).toEqual([]);
});

test('a plot has round levels around all of its prices', () => {
  const box = { right: 300, top: 10, bottom: 110 };
  const plotOf = (prices: number[], entry?: { price: number; timestamp?: number }) =>
    getEventPlot(
      prices.map((p, index) => ({ t: START + index * DAY, p })),
      entry,
      box,
    );
  expect(plotOf([0.4])).toBeUndefined();
  expect(plotOf([0.62, 0.62])?.levels).toEqual([65, 60, 55]);
  expect(plotOf([0.01, 0.02])?.levels).toEqual([10, 5, 0]);
  expect(plotOf([0.9, 1])?.levels).toEqual([100, 95, 90]);
  expect(plotOf([0.02, 0.97])?.levels).toEqual([100, 50, 0]);
  // The price that was paid is part of the picture, too.
  expect(plotOf([0.5, 0.5], { price: 0.3 })?.levels).toEqual([50, 40, 30]);

  const plot = plotOf([0.4, 0.5, 0.6], { price: 0.5, timestamp: START + DAY });
  expect(plot).toMatchObject({
    line: 'M0.0,110.0 L150.0,60.0 L300.0,10.0',
    end: { x: 300, y: 10 },
    entry: { x: 150, y: 60, isTimed: true },
    span: '2 days',
  });
  expect(plot?.dates).toHaveLength(3);
  expect(plotOf([0.4, 0.6], { price: 0.5, timestamp: START - DAY })?.entry).toMatchObject({
    x: 0,
    isTimed: false,
  });
});

test.each([
  [0.1, '10% fee cashback'],
  [0.015, '1.5% fee cashback'],
  [1, '100% fee cashback'],
  [0, undefined],
  [-0.1, undefined],
  [1.5, undefined],
  [Number.NaN, undefined],
  ['0.1', undefined],
])('the cashback of a rate of %s is told as %s', (rate, label) => {
  expect(getPosterCashbackLabel(rate)).toBe(label);
  expect(getPosterReferralBenefit('ANN', rate)).toBe(label ? `${label} with` : 'Trade with referral code');
  expect(getPosterReferralBenefit(undefined, rate)).toBe('Refer friends. Earn rewards.');
});

test('a person without a picture has letters, and a date that is none is left out', () => {
  const { container } = render(
    <PosterProfileRow handle="ann" avatar="data:image/png;base64,none" status="Open" capturedAt="soon" />,
  );
  expect(screen.queryByText('AN')).toBeNull();
  const picture = container.querySelector('img');
  if (picture) fireEvent.error(picture);
  expect(screen.getByText('AN')).toBeTruthy();
  expect(container.textContent).toBe('ANannOpen');
});

const position: PositionShareInput = {
  question: 'Will it rain in Paris?',
  outcome: 'Yes',
  avgPrice: 0.4,
  shares: 100,
  invested: 40,
  value: 60,
  pnl: 20,
  pnlPercent: 50,
  slug: 'rain',
  tokenId: 'token',
} as PositionShareInput;

const draw = (card: ShareCardModel) => {
  const { container, unmount } = render(
    <EventShareCard
      card={card}
      username="ann"
      avatarUrl={undefined}
      referralCode="ANN"
      cashbackRate={0.1}
      shareUrl="https://nuvra.example/prediction/rain?ref=ANN"
    />,
  );
  const text = container.textContent ?? '';
  const hasCode = screen.queryByLabelText('Scan to open this Nuvra share link') !== null;
  unmount();
  return { text, hasCode };
};

test('the poster of a position tells how it goes, and hides what is private', () => {
  const card = createPredictionPositionShareCard(position);
  const { text, hasCode } = draw(card);
  for (const told of ['ann', 'Open', '60%', 'UNREALIZED P&L', '+$20.00', '+50.00%', '10% fee cashback with'])
    expect(text).toContain(told);
  expect(hasCode).toBe(true);

  const hidden = draw(withoutPrivateValues(card)).text;
  expect(hidden).toContain('+50.00%');
  expect(hidden).not.toMatch(/\$|•|Invested/);

  const closed = draw(createPredictionPositionShareCard({ ...position, isResolved: true })).text;
  expect(closed).toContain('REALIZED P&L');
  expect(closed).not.toMatch(/live|Open|UNREALIZED|60%/i);
});

test('a sale from the feed is its author’s, and claims no profit', () => {
  const card = createSocialTradeShareCard({
    authorName: 'Bo',
    authorHandle: 'bo',
    marketTitle: 'Will it rain in Paris?',
    outcome: 'Yes',
    side: 'SELL',
    price: 0.4,
    currentPrice: 0.8,
  });
  // With a single price there is no course to draw.
  const event = card.event && { ...card.event, history: [{ t: START, p: 0.4 }] };
  const { text } = draw({ ...card, event });
  expect(text).toContain('boSold');
  expect(text).toContain('SELL PRICE40¢');
  expect(text).not.toMatch(/ann|P&L|Entry|→|\+/);
});
