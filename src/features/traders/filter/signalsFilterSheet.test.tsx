import { renderApp } from '@test/renderApp';
import { startTestApp } from '@test/testApp';
import { act, fireEvent, screen } from '@testing-library/react';
import { type ReactElement, useState } from 'react';
import { SHEET_IDS } from '@/frame/sheets/sheetIds';
import { SignalsFilterSheet, type SignalsFilterSheetProps } from './SignalsFilterSheet';
import { NO_SIGNALS_FILTER, type TraderSignalsFilter } from './signalsFilter';

const calls: string[] = [];
jest.mock('@/frame/sheets/presentSheet', () => ({
  ...jest.requireActual('@/frame/sheets/presentSheet'),
  dismissSheet: async (id: string) => void calls.push(id),
}));

const applied: TraderSignalsFilter[] = [];
/** Gives the open sheet another filter. */
let change: (filters: TraderSignalsFilter) => void;

/** A screen that applies what the sheet hands it. */
function Opener({ hasSlot = false, ...props }: Partial<SignalsFilterSheetProps> & { hasSlot?: boolean }) {
  const [filters, setFilters] = useState(NO_SIGNALS_FILTER);
  const [footer, registerFooter] = useState<ReactElement>();
  change = (next) => act(() => setFilters(next));
  const apply = (next: TraderSignalsFilter) => {
    calls.push('apply');
    applied.push(next);
    setFilters(next);
  };
  return (
    <>
      <SignalsFilterSheet
        {...props}
        filters={filters}
        onApply={apply}
        onClose={() => calls.push('close')}
        registerFooter={hasSlot ? registerFooter : undefined}
      />
      <div data-testid="slot">{footer}</div>
    </>
  );
}

async function open(opener: ReactElement) {
  await startTestApp({ user: 'guest' });
  await renderApp(opener);
  applied.length = 0;
  calls.length = 0;
}

const control = (name: string) => screen.getByTestId(`prediction.filters.${name}`);
const find = (name: string) => screen.queryByTestId(`prediction.filters.${name}`);
const press = (name: string) => fireEvent.click(control(name));
const pressText = (name: string) => fireEvent.click(screen.getByLabelText(name));

test('signals: several of a kind, one of another, and nothing before "Apply"', async () => {
  await open(<Opener />);
  expect(screen.getByRole('heading')).toHaveTextContent('Filter signals');
  expect(find('reset') ?? find('venue.back')).toBeNull();
  for (const name of ['Giga whale', 'Veteran', '24h', '$5K+', '70+', 'Hot hand']) pressText(name);
  expect(screen.getByRole('radio', { name: '24h' })).toBeChecked();
  expect(screen.getByRole('checkbox', { name: 'Giga whale' })).toBeChecked();
  expect(applied).toEqual([]);
  press('apply');
  expect(calls).toEqual(['apply', SHEET_IDS.SIGNALS_FILTER, 'close']);
  expect(applied[0]).toMatchObject({
    types: ['GIGAWHALE'],
    traderTiers: ['veteran'],
    timeRange: '24h',
    minPositionSize: 5000,
    minAlphaScore: 70,
    alphaSignals: ['HOT_HAND'],
  });
  press('reset');
  expect(applied).toHaveLength(1);
  expect(screen.getByRole('checkbox', { name: 'Giga whale' })).not.toBeChecked();
});

test('markets: the venue decides what else can be chosen, and the host has the footer', async () => {
  const onMarketPlatformChange = jest.fn();
  await open(<Opener mode="markets" onMarketPlatformChange={onMarketPlatformChange} hasSlot />);
  const slot = screen.getByTestId('slot');
  expect(slot).toHaveTextContent('Apply filters');
  press('category.politics');
  press('sort.liquidity');
  press('venue');
  expect(screen.getByRole('heading')).toHaveTextContent('Venue');
  expect(slot).toBeEmptyDOMElement();
  expect(find('apply') ?? find('reset')).toBeNull();
  press('venue.back');
  press('venue');
  press('venue.hyperliquid');
  expect(onMarketPlatformChange.mock.calls).toEqual([['hyperliquid']]);
  // Hyperliquid has neither categories nor this order.
  expect(find('category.politics') ?? find('sort.liquidity')).toBeNull();
  expect(slot).toBeEmptyDOMElement();
  expect(control('apply')).toHaveTextContent('Show Hyperliquid outcomes');
  press('apply');
  expect(applied[0]).toMatchObject({
    marketPlatform: 'hyperliquid',
    marketCategory: 'all',
    marketSort: 'trending',
  });

  press('reset');
  press('sort.newest');
  // The footer was made before this choice.
  fireEvent.click(control('apply'));
  expect(applied[1]).toMatchObject({ marketPlatform: 'all', marketSort: 'newest' });
  press('sort.volume');
  change({ ...NO_SIGNALS_FILTER });
  expect(screen.getByRole('radio', { name: 'Trending' })).toBeChecked();
});

test('traders: a strategy narrows, its chips widen again, and it can be cleared once applied', async () => {
  await open(<Opener mode="traders" />);
  const apply = () => control('apply');
  expect(apply()).toHaveTextContent('Apply strategy');
  expect(apply()).toBeDisabled();
  press('preset.on-a-run');
  press('apply');
  expect(applied[0]).toMatchObject({ preset: 'on-a-run', minStreak: 3, activeWithin: '7d' });

  press('summary.streak-3');
  expect(apply()).toHaveTextContent('Apply filters');
  press('apply');
  expect(applied[1]).toMatchObject({ preset: undefined, minStreak: undefined, activeWithin: '7d' });
  pressText('Without bots');
  pressText('Systematic');
  press('apply');
  expect(applied[2]).toMatchObject({ activeWithin: '7d', excludeBots: true, growthType: 'systematic' });

  pressText('Strategies');
  press('preset.growing');
  press('apply');
  press('clear');
  expect(find('summary')).toBeNull();
  expect(apply()).toBeEnabled();
  press('apply');
  expect(applied[4]).toMatchObject({
    preset: undefined,
    minMultiplier: undefined,
    profitableOnly: undefined,
  });
});
