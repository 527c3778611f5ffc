import { renderAppHook } from '@test/renderAppHook';
import { act, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { haptics } from '@/ui/haptics';
import { useSportsDiscoveryModeStore } from '../discoveryModeStore';
import { SportsModePill } from '../SportsModePill';
import { useSportsNavigationStore } from '../sportsNavigationStore';
import { useSportsExplore } from './useSportsExplore';

const mockPush = jest.fn();
jest.mock('@/frame/navigationGuard', () => ({ useSimpleNavigationGuard: () => ({ push: mockPush }) }));

let felt: jest.SpyInstance;
beforeEach(() => {
  felt = jest.spyOn(haptics, 'select').mockImplementation(() => undefined);
});
afterEach(() => {
  jest.restoreAllMocks();
  mockPush.mockClear();
});

describe('the view', () => {
  const moves: string[] = [];
  async function start() {
    moves.length = 0;
    const { result } = await renderAppHook(() => useSportsExplore(), { user: 'guest' });
    const arrive = (position: number) =>
      act(() => result.current.pager.onPageSelected?.({ nativeEvent: { position } } as never));
    result.current.pager.ref.current = {
      setPage: (index) => moves.push(`to ${index}`),
      setPageWithoutAnimation: (index) => moves.push(`at ${index}`),
    };
    return {
      view: () => result.current.view,
      dots: () => result.current.position.get(),
      arrive,
      choose: (view: string) => act(() => result.current.selectView(view)),
    };
  }

  test('changes when the pager is there; only a swipe is felt', async () => {
    const { view, choose, arrive } = await start();
    choose('today');
    expect([moves, felt.mock.calls.length]).toEqual([[], 0]);
    choose('following');
    expect([view(), moves]).toEqual(['today', ['to 2']]);
    // On its way to another page, the present one is a choice as well.
    choose('today');
    expect(moves).toEqual(['to 2', 'to 0']);
    choose('following');
    arrive(2);
    expect([view(), felt.mock.calls.length]).toEqual(['following', 0]);
    arrive(1);
    arrive(3);
    expect([view(), felt.mock.calls.length]).toEqual(['upcoming', 1]);
  });

  test('is a sport at once, and "All" leads back to the last page, with the pager on it', async () => {
    const { view, dots, choose, arrive } = await start();
    arrive(1);
    useSportsNavigationStore.getState().setSelectedLeague('epl');
    choose('soccer');
    expect([view(), dots(), useSportsNavigationStore.getState().selectedLeague]).toEqual([
      'soccer',
      -1,
      null,
    ]);
    choose('all');
    expect([view(), dots(), moves]).toEqual(['upcoming', 1, []]);

    choose('tennis');
    choose('today');
    expect([view(), dots(), moves]).toEqual(['today', 0, ['at 0']]);
  });

  test('a swipe that comes to rest under a sport does not take its place', async () => {
    const { view, choose, arrive } = await start();
    choose('soccer');
    arrive(2);
    expect(view()).toBe('soccer');
    choose('all');
    expect([view(), moves]).toEqual(['today', ['at 0']]);
  });

  test('esports have a screen of their own, and leave everything as it is', async () => {
    const { view, choose } = await start();
    choose('soccer');
    useSportsNavigationStore.getState().setSelectedLeague('epl');
    choose('esports');
    expect(mockPush).toHaveBeenCalledWith('/sports/esports');
    expect([view(), useSportsNavigationStore.getState().selectedLeague]).toEqual(['soccer', 'epl']);
  });
});

describe('the pill', () => {
  const trigger = () => screen.getByTestId('sports.explore.modePill.trigger');
  const openMenu = async () => {
    await waitFor(() => expect(trigger()).toHaveAttribute('aria-haspopup'));
    fireEvent.click(trigger());
    return screen.getAllByRole('menuitem').map(({ textContent }) => textContent);
  };
  const chooseItem = (name: string | RegExp) => fireEvent.click(screen.getByRole('menuitem', { name }));

  test('names the page, changes it and leads to what was saved', async () => {
    const [onSelect, onSavedPress] = [jest.fn(), jest.fn()];
    const { publish } = useSportsDiscoveryModeStore.getState();
    const { rerender } = render(<SportsModePill />);
    // No page has shown itself yet.
    expect(screen.getByRole('button', { name: 'Browse, Change feed' })).toBeInTheDocument();
    expect(await openMenu()).toEqual(['Today', 'Upcoming', 'Following']);
    chooseItem('Today');
    expect([onSelect, felt].map(({ mock }) => mock.calls.length)).toEqual([0, 1]);

    act(() => publish({ activeMode: 'today', onSelect }));
    const published = useSportsDiscoveryModeStore.getState();
    publish({ activeMode: 'today', onSelect });
    expect(useSportsDiscoveryModeStore.getState()).toBe(published);

    rerender(<SportsModePill onSavedPress={onSavedPress} savedCount={4} />);
    expect(await openMenu()).toEqual(['Today✓', 'Upcoming', 'Following', 'Watchlist (4)']);
    chooseItem(/Today/);
    expect(felt).toHaveBeenCalledTimes(1);
    await openMenu();
    chooseItem('Following');
    expect([onSelect.mock.calls, felt.mock.calls.length]).toEqual([[['following']], 2]);
    await openMenu();
    chooseItem('Watchlist (4)');
    expect(onSavedPress).toHaveBeenCalledTimes(1);
  });
});
