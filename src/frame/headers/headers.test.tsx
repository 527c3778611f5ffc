import { renderApp } from '@test/renderApp';
import { fireEvent, screen, waitFor } from '@testing-library/react';
import { provideSignInPrompt } from '@/core/sdk/account/useGuestGuard';
import { renderSettled } from '@/ui/controls/renderSettled';
import { getInitials } from '@/ui/display/Avatar';
import { HeaderSection, PredictionHeader, SettingsHeader, SmoothScreenHeader } from '.';
import { HomeHeader } from './HomeHeader';
import { formatHeaderBalance, getBalancePillKind, type VenueStanding } from './prediction/balancePill';
import { PredictionHeaderConnected } from './prediction/PredictionHeaderConnected';
import {
  getBackgroundOpacity,
  getCompactHeaderStyle,
  getCompactTitleStyle,
  getPullScale,
  isOffsetDue,
} from './scroll/headerMotion';
import { getHeroCollapse } from './smooth/heroCollapse';

let mockIssue: string | undefined;
jest.mock('@/core/realtime/useConnectionIssue', () => ({ useConnectionIssue: () => mockIssue }));
afterEach(() => {
  mockIssue = undefined;
});

const press = (name: string | RegExp) => fireEvent.click(screen.getByRole('button', { name }));

it('makes initials of the first two words', () => {
  expect(['  ada   king lovelace ', ' ', '', '😀 b'].map(getInitials)).toEqual(['AK', 'U', 'U', '😀B']);
});

it('draws the search of the home header only with its handler', async () => {
  const onSearchPress = jest.fn();
  const { rerender } = await renderSettled(<HomeHeader userName="Portfolio" />);
  expect(screen.queryByRole('button')).toBeNull();
  rerender(<HomeHeader userName="Portfolio" onSearchPress={onSearchPress} />);
  await waitFor(() => press('Search positions and activity'));
  expect(onSearchPress).toHaveBeenCalledTimes(1);
});

it('shows a figure of 0, and takes no press on one that is loading or disabled', async () => {
  const onPress = jest.fn();
  const metrics = [
    { id: 'zero', label: 'Open', value: 0, onPress },
    { id: 'loading', label: 'Cash', value: '$5', loading: true, onPress },
    { id: 'disabled', label: 'Won', value: false, disabled: true, onPress },
  ];
  await renderSettled(<SmoothScreenHeader metrics={metrics} testID="header" />);
  expect(screen.getByTestId('header')).toHaveTextContent(/^Open0CashWon$/);
  expect(screen.getAllByRole('button')).toHaveLength(1);
});

it('lays a screen’s own properties over a preset', async () => {
  const onBackPress = jest.fn();
  await renderSettled(<SettingsHeader title="Alerts" onBackPress={onBackPress} />);
  expect(screen.getByRole('heading')).toHaveTextContent('Alerts');
  expect(screen.getByRole('button', { name: 'Save' })).toBeInTheDocument();
  press('Back');
  expect(onBackPress).toHaveBeenCalledTimes(1);
});

it('leaves a screen that was opened by its address', async () => {
  const { pathname } = await renderApp(<HeaderSection title="Positions" showBackButton />, {
    path: '/alone',
    user: 'guest',
  });
  press('Back');
  await waitFor(() => expect(pathname()).toBe('/'));
});

describe('the balance', () => {
  it('never reads as $0.00 before it is known', () => {
    const texts = [null, undefined, 'abc', 1234.5, '12.5 USDC', 89.996].map(formatHeaderBalance);
    expect(texts).toEqual(['—', '—', '$0.00', '$1,234.50', '$12.50', '$89.99']);
  });

  it.each<[VenueStanding, string]>([
    [{ isPolymarketLoading: true, isHyperliquidReady: true }, 'loading'],
    [{ isPolymarketLoading: true, selectedVenue: 'hyperliquid' }, 'enable'],
    [{ isHyperliquidReady: true, selectedVenue: 'hyperliquid' }, 'hyperliquid'],
    [{ isHyperliquidReady: true, selectedVenue: 'polymarket' }, 'enable-polymarket'],
    [{ isPolymarketReady: true, selectedVenue: 'hyperliquid' }, 'polymarket'],
  ])('with %j is "%s"', (standing, kind) => expect(getBalancePillKind(standing)).toBe(kind));

  it('takes no second press while it enables', async () => {
    const onEnable = jest.fn();
    const { rerender } = await renderSettled(<PredictionHeader onEnable={onEnable} />);
    fireEvent.click(screen.getByText('Enable Predictions'));
    rerender(<PredictionHeader onEnable={onEnable} isEnabling />);
    fireEvent.click(screen.getByText('Enabling...'));
    expect(onEnable).toHaveBeenCalledTimes(1);
  });
});

describe('the header of the prediction screens', () => {
  it('asks a guest to sign in for positions, and shows them no lost connection', async () => {
    mockIssue = 'disconnected';
    const { pathname } = await renderApp(<PredictionHeaderConnected />, { user: 'guest' });
    expect(screen.getByTestId('tab.account')).toHaveTextContent('Nuvra');
    expect(screen.queryByTestId('prediction.header.connectionIssue')).toBeNull();
    const prompt = jest.fn();
    provideSignInPrompt(prompt);
    press('Your positions');
    expect(prompt).toHaveBeenCalledWith({ actionContext: 'Trade predictions' });
    expect(pathname()).toBe('/');
  });

  it('tells somebody who is signed in of a lost connection', async () => {
    mockIssue = 'reconnecting';
    await renderApp(<PredictionHeaderConnected showPortfolio={false} />);
    expect(await screen.findByRole('button', { name: 'Account, connection lost' })).toBeInTheDocument();
    expect(screen.queryByRole('button', { name: 'Your positions' })).toBeNull();
  });
});

describe('while scrolling', () => {
  const blurred = { start: 38, end: 82, isSolid: false };
  const solid = { ...blurred, isSolid: true };

  it('brings a blurred header’s ground before its row, and a solid one’s title only', () => {
    expect(getBackgroundOpacity(19, blurred)).toBeCloseTo(0.36);
    expect(getCompactHeaderStyle(19, blurred, -8)).toMatchObject({ opacity: 0, zIndex: 0 });
    expect(getCompactHeaderStyle(60, blurred, -8)).toMatchObject({ opacity: 0.5, zIndex: 11 });
    expect(getCompactHeaderStyle(0, solid, -8)).toMatchObject({ opacity: 1, zIndex: 11 });
    expect([getBackgroundOpacity(60, solid), getCompactTitleStyle(60, solid).opacity]).toEqual([0.75, 0.875]);
    expect([getPullScale(-50, 100), getPullScale(50, 100)]).toEqual([expect.closeTo(1.11), 1]);
  });

  it('reports the offset once for every step, either way', () => {
    expect(isOffsetDue(5, null, 32)).toBe(true);
    expect([36, 37, -35].map((y) => isOffsetDue(y, 5, 32))).toEqual([false, true, true]);
    expect(isOffsetDue(5, 5, 0)).toBe(true);
  });

  it('collapses a hero no further than to nothing', () => {
    expect(getHeroCollapse(0.25, 40, 120)).toMatchObject({
      opacity: 0.75,
      height: 90,
      transform: [{ translateY: -10 }],
    });
    expect(getHeroCollapse(1.4, 40, 120)).toMatchObject({ opacity: 0, height: 0 });
    expect(getHeroCollapse(-0.2, 40)).not.toHaveProperty('height');
  });
});
