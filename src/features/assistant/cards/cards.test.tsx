import { act, fireEvent, render, screen, within } from '@testing-library/react';
import type { AssistantArtifact } from '@/core/predictions/assistant/assistantRecords';
import { eventArtifact, marketArtifact } from '@/core/predictions/assistant/assistantRecords.fixture';
import { AskNuvraArtifactCards } from './AskNuvraArtifactCards';
import {
  comboDraft,
  comboPositionArtifact,
  comparisonArtifact,
  gameArtifact,
  orderArtifact,
  portfolioArtifact,
  positionArtifact,
  roundArtifact,
  tradeDraft,
} from './artifacts.fixture';

const callbacks = {
  onAction: jest.fn(),
  onDeposit: jest.fn(),
  onOpenArtifact: jest.fn(),
  onRefreshDraft: jest.fn(),
  onStartTrade: jest.fn(),
};
type Options = Partial<Parameters<typeof AskNuvraArtifactCards>[0]>;

const list = (artifacts: readonly AssistantArtifact[], options: Options = {}) => (
  <AskNuvraArtifactCards artifacts={artifacts} economicActionsEnabled {...callbacks} {...options} />
);
/** Settles once the icons are there. */
const show = (artifacts: readonly AssistantArtifact[], options?: Options) =>
  act(async () => render(list(artifacts, options)));
const press = (testId: string, place = 0) => {
  const control = screen.getAllByTestId(testId)[place];
  if (!control) throw new Error(`There is no ${testId} at ${place}`);
  fireEvent.click(control);
};
const markets = (count: number) =>
  Array.from({ length: count }, (_, index) =>
    marketArtifact({ id: `market-${index}`, title: `Market no. ${index}` }),
  );

afterEach(() => {
  jest.useRealTimers();
  for (const callback of Object.values(callbacks)) callback.mockClear();
});

const market = marketArtifact({ volume24h: 12_400 });
test.each<[string, AssistantArtifact[], string[]]>([
  ['market', [market], ['open market', 'Buy Yes', '60%', '$12.4k', 'Unknown']],
  ['event', [eventArtifact()], ['Prediction event', '1 markets · 24h vol Unknown', 'YES', '60%']],
  ['game', [gameArtifact()], ['NBA', 'Q3 5:32 · Live', '71 – 68', 'Buy Lakers', 'Buy Celtics']],
  ['round', [roundArtifact()], ['BTC · 5m', 'Open · Tradable', '>99%', '—', '$67,250.5', 'Unknown']],
  ['position', [positionArtifact()], ['Yes · 120.00 shares', '$72.00', '+$14.40', '48¢', 'Active']],
  ['comboPosition', [comboPositionArtifact()], ['40.00 shares', '−$3.20', 'Over 2.5', '52¢', '—']],
  ['order', [orderArtifact()], ['Buy No · Open', '33¢', '15.00 shares', '60.00 shares']],
  [
    'portfolio',
    [portfolioArtifact({ totalValue: 43.176, availableCash: 33.166 })],
    ['$43.17', 'Available cash$33.16'],
  ],
  ['portfolio', [portfolioArtifact()], ['$1.6k', '2 positions · Account view', '+$11.20', 'Combo · 3 picks']],
  [
    'comparison',
    [market, comparisonArtifact([market.unifiedMarketId, 'elsewhere'])],
    ['2 exact markets', market.title, 'Market 2', '60%', '—'],
  ],
  ['draft', [tradeDraft()], ['Buy No', '$5', 'At 33.5¢', '40¢', 'Review trade']],
])('a %s reads as its record says', async (kind, artifacts, texts) => {
  await show(artifacts);
  const card = screen.getByTestId(`assistant.card.${kind}`);
  for (const text of texts) expect(card).toHaveTextContent(text);
  const isOwn = ['position', 'comboPosition', 'order', 'portfolio'].includes(kind);
  expect(within(card).queryAllByText('Private account data')).toHaveLength(isOwn ? 1 : 0);
});

test('an outcome starts a trade on its own side, under its own name', async () => {
  await show([market, gameArtifact(), eventArtifact()]);
  press('assistant.outcome.NO');
  press('assistant.outcome.NO', 1);
  press('assistant.event.yes');
  expect(callbacks.onStartTrade.mock.calls).toEqual([
    [expect.objectContaining({ initialSide: 'NO', noTokenId: '12' }), 'market-1:outcome:NO'],
    [expect.objectContaining({ initialSide: 'NO', noTokenId: '72' }), 'game-1:market-7:outcome:NO'],
    [expect.objectContaining({ initialSide: 'YES', yesTokenId: '11' }), 'event-1:market-1:outcome:YES'],
  ]);
});

test('a button with an order out offers a look at it, and no purchase', async () => {
  await show([market], { pendingOrderSourceIds: ['market-1:outcome:NO'], economicActionsEnabled: false });
  const [yes, no] = [screen.getByTestId('assistant.outcome.YES'), screen.getByTestId('assistant.outcome.NO')];
  expect(yes).toHaveAttribute('aria-disabled', 'true');
  expect(yes).toHaveAccessibleName(`Transaction unavailable for Yes at 60% on ${market.title}`);
  expect(no).not.toHaveAttribute('aria-disabled', 'true');
  expect(no).toHaveTextContent('Check No');
  expect(no).toHaveAccessibleName(`Check submitted order for No at 40% on ${market.title}`);
});

test('cards age with the clock, and at once when the app comes back', async () => {
  jest.useFakeTimers();
  await show([marketArtifact({ observedAt: new Date(Date.now() - 50_000).toISOString() })]);
  const card = screen.getByTestId('assistant.card.market');
  expect(card).toHaveTextContent('Live');
  act(() => jest.advanceTimersByTime(15_000));
  expect(card).toHaveTextContent('Snapshot · 1m ago');
  expect(card).toHaveTextContent('Buy Yes');
  jest.setSystemTime(Date.now() + 600_000);
  act(() => document.dispatchEvent(new Event('visibilitychange')));
  expect(card).toHaveTextContent('Refresh required');
  expect(card).not.toHaveTextContent('Buy Yes');
});

describe('a draft', () => {
  test.each([
    ['a trade', tradeDraft(), 'onStartTrade'],
    ['funding', tradeDraft({ action: 'review_prediction_funding' }), 'onAction'],
    ['a Combo', comboDraft(), 'onAction'],
    ['a Combo without picks', comboDraft({ payload: { readiness: 'ready' } }), 'onRefreshDraft'],
  ] as const)('for %s is handed to the right one', async (_, draft, expected) => {
    await show([draft]);
    press('assistant.draft.action');
    for (const [name, callback] of Object.entries(callbacks)) {
      expect(callback).toHaveBeenCalledTimes(name === expected ? 1 : 0);
    }
  });

  test('that lapsed since the last tick is not traded', async () => {
    jest.useFakeTimers();
    await show([tradeDraft({ expiresAt: new Date(Date.now() + 5000).toISOString() })]);
    jest.setSystemTime(Date.now() + 5000);
    press('assistant.draft.action');
    expect(callbacks.onStartTrade).not.toHaveBeenCalled();
    expect(callbacks.onRefreshDraft).toHaveBeenCalledTimes(1);
  });
});

describe('a long list', () => {
  const shownMarkets = () => screen.queryAllByTestId('assistant.card.market').length;

  test.each([
    ['shows three', markets(4), 3, 'Show 1 more'],
    ['shows two beside holdings', [positionArtifact(), ...markets(3)], 2, 'Show 1 more'],
    ['shows as many as fit without a toggle', markets(3), 3, null],
    ['shows holdings alone', [positionArtifact()], 0, null],
  ])('%s', async (_, artifacts, count, toggle) => {
    await show(artifacts);
    expect(shownMarkets()).toBe(count);
    if (!toggle) {
      expect(screen.queryByTestId('assistant.cards.toggle')).toBeNull();
      return;
    }
    expect(screen.getByTestId('assistant.cards.toggle')).toHaveTextContent(toggle);
    press('assistant.cards.toggle');
    expect(shownMarkets()).toBe(count + 1);
    expect(screen.getByTestId('assistant.cards.toggle')).toHaveTextContent('Show fewer');
  });

  test('of an event opens in place, and leads to the rest on its page', async () => {
    const event = eventArtifact({
      slug: 'weather',
      markets: markets(5),
      openMarketCount: 8,
      marketCoverage: 'complete',
    });
    await show([event]);
    expect(screen.getAllByTestId('assistant.event.market')).toHaveLength(3);
    expect(screen.getByTestId('assistant.event.toggle')).toHaveTextContent('Show 2 more');
    press('assistant.event.toggle');
    expect(screen.getAllByTestId('assistant.event.market')).toHaveLength(5);
    expect(screen.getByTestId('assistant.event.all')).toHaveTextContent('View all 8');
    press('assistant.event.all');
    expect(callbacks.onOpenArtifact).toHaveBeenCalledWith(event);
  });

  test('of a game counts what is left out', async () => {
    await show([gameArtifact({ markets: markets(6) })]);
    expect(screen.getAllByTestId('assistant.game.market')).toHaveLength(4);
    expect(screen.getByText('+2 more markets in the full event')).toBeVisible();
  });
});

test.each([
  [1, 0, '1 market'],
  [2, 1, '2 markets · 1 Combo'],
  [0, 2, '0 markets · 2 Combos'],
])('%d positions and %d Combos are counted', async (positions, combos, caption) => {
  await show([
    ...Array.from({ length: positions }, (_, index) => positionArtifact({ id: `position-${index}` })),
    ...Array.from({ length: combos }, (_, index) => comboPositionArtifact({ id: `combo-${index}` })),
  ]);
  expect(screen.getByTestId('assistant.holdings')).toHaveTextContent(`Your holdings${caption}`);
});

test('Combo ideas are counted as they are swiped', async () => {
  const ideas = ['a', 'b', 'c'].map((id) => comboDraft({ id }));
  const { rerender } = await show(ideas);
  const carousel = screen.getByTestId('assistant.ideas');
  expect(carousel).toHaveTextContent('1 of 3 · Swipe to compare');
  const cards = screen.getByTestId('assistant.ideas.cards');
  // As wide as the smallest phones have it, in a window of 1024 points.
  cards.scrollLeft = 344 + 8;
  fireEvent.scroll(cards);
  expect(carousel).toHaveTextContent('2 of 3 · Swipe to compare');
  rerender(list(ideas.slice(0, 1)));
  expect(carousel).toHaveTextContent('Ready-made starting point');
});
