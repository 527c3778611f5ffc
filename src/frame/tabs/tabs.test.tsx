import { act, fireEvent, render, screen } from '@testing-library/react';
import Animated from 'react-native-reanimated';
import { renderSettled } from '@/ui/controls/renderSettled';
import {
  GLOBAL_DESTINATION_ROUTES,
  getGlobalDestinationForPath,
  getGlobalDestinationRoute,
  getGlobalTabDestinationForPath,
} from './destinations';
import { getNuvraGlassTabBarHeight } from './tabBarMetrics';
import {
  GlobalTabBarMotionProvider,
  type GlobalTabBarMotionState,
  getGlobalTabBarMinimizeTarget,
  setGlobalTabBarMinimized,
  useGlobalTabBarMinimizeOnScroll,
  useGlobalTabBarMotionState,
} from './tabBarMotion';
import { GlobalTabReselectProvider, useGlobalTabReselect, useGlobalTabScrollToTop } from './tabReselect';
import { useBottomTabVisibilityStore } from './tabVisibility';

/** Which screen has the focus is the router's to say; here each test does. */
const mockScreen = { isFocused: true };
jest.mock('expo-router', () => ({ useIsFocused: () => mockScreen.isFocused }));
beforeEach(() => {
  mockScreen.isFocused = true;
});

it.each([
  ['/prediction', 'markets', 'markets'],
  ['/prediction/', null, 'markets'],
  ['/predictions', null, null],
  ['/sports/game/42', null, 'sports'],
  ['/up-or-down/btc', null, 'up-down'],
  ['/up-or-downs', null, null],
  ['/feed/', null, 'feed'],
  ['/feed//', null, 'feed'],
  ['/home', 'portfolio', 'portfolio'],
  ['/account', null, null],
  ['/', null, null],
])('the path %s is the tab root of %s and lies in %s', (path, root, tab) => {
  expect(getGlobalDestinationForPath(path)).toBe(root);
  expect(getGlobalTabDestinationForPath(path)).toBe(tab);
});

it('knows the routes of tabs only, and how much of the screen the bar takes', () => {
  expect(getGlobalDestinationRoute('feed')).toBe(GLOBAL_DESTINATION_ROUTES.feed);
  expect(getGlobalDestinationRoute('account')).toBeUndefined();
  expect(getGlobalDestinationRoute('toString')).toBeUndefined();
  expect([0, 5, 24].map(getNuvraGlassTabBarHeight)).toEqual([74, 74, 90]);
});

describe('hiding the bar', () => {
  const store = () => useBottomTabVisibilityStore.getState();
  it('lasts until the last one who hides it lets go, and tells nobody about nothing', () => {
    const changes = jest.fn();
    const stop = useBottomTabVisibilityStore.subscribe(changes);
    store().setHidden(true, 'a');
    store().setHidden(true, 'b');
    store().setHidden(false, 'a');
    expect(store().hidden).toBe(true);
    store().setHidden(false, 'b');
    expect(store().hidden).toBe(false);
    store().setHidden(true);
    store().setHidden(true);
    store().setHidden(false);
    expect(store().hidden).toBe(false);
    expect(changes).toHaveBeenCalledTimes(6);
    store().setHidden(false, 'nobody');
    expect(changes).toHaveBeenCalledTimes(6);
    stop();
  });
});

let motion: GlobalTabBarMotionState;
function ScrolledList({ enabled }: { enabled: boolean }) {
  motion = useGlobalTabBarMotionState();
  return <Animated.ScrollView onScroll={useGlobalTabBarMinimizeOnScroll(enabled)} testID="list" />;
}

describe('the bar while a list scrolls', () => {
  it.each([
    [23.9, 0, 0],
    [24, 21, undefined],
    [24, 20.9, 1],
    [100, 103, undefined],
    [100, 103.1, 0],
  ])('at %d after %d', (offset, previous, target) => {
    expect(getGlobalTabBarMinimizeTarget(offset, previous)).toBe(target);
  });

  /** Scrolls a list of 1000 points in a window of 600. */
  function scrollList() {
    const tree = (enabled: boolean, list = 'first') => (
      <GlobalTabBarMotionProvider>
        <ScrolledList enabled={enabled} key={list} />
      </GlobalTabBarMotionProvider>
    );
    const { rerender } = render(tree(true));
    const scroll = (scrollTop: number, scrollHeight = 1000) => {
      const list = screen.getByTestId('list');
      for (const [name, value] of Object.entries({ scrollTop, scrollHeight, offsetHeight: 600 })) {
        Object.defineProperty(list, name, { configurable: true, value });
      }
      fireEvent.scroll(list);
      act(() => jest.advanceTimersByTime(200));
      return motion.target.get();
    };
    return {
      scroll,
      enable: (enabled: boolean) => rerender(tree(enabled)),
      replace(enabled: boolean) {
        rerender(tree(enabled, 'second'));
        act(() => jest.advanceTimersByTime(200));
      },
    };
  }

  beforeEach(() => jest.useFakeTimers());
  afterEach(() => jest.useRealTimers());

  it('makes room on the way down; springing back at the end is no way up', () => {
    const { scroll } = scrollList();
    expect(scroll(200)).toBe(1);
    expect(scroll(430)).toBe(1);
    expect(scroll(400)).toBe(1);
    expect(scroll(390)).toBe(0);
    expect(scroll(399)).toBe(1);
    expect(scroll(-40)).toBe(0);
    expect(scroll(300, 500)).toBe(0);
    // The tab bar itself brings it back, too.
    scroll(200);
    act(() => setGlobalTabBarMinimized(motion, 0));
    expect(motion.target.get()).toBe(0);
  });

  it('is there for a list that takes the place of a scrolled one, once that is in charge', () => {
    const { scroll, replace } = scrollList();
    expect(scroll(200)).toBe(1);
    replace(false);
    expect(motion.target.get()).toBe(1);
    replace(true);
    expect(motion.target.get()).toBe(0);
  });

  it('takes no notice of a list that isn’t in charge, not even of where it is', () => {
    const { scroll, enable } = scrollList();
    scroll(200);
    enable(false);
    expect(scroll(100)).toBe(1);
    enable(true);
    expect(scroll(203)).toBe(1);
    expect(scroll(199)).toBe(0);
    mockScreen.isFocused = false;
    enable(true);
    expect(scroll(300)).toBe(0);
  });
});

let reselect: ReturnType<typeof useGlobalTabReselect>;
function Bar() {
  reselect = useGlobalTabReselect();
  return null;
}
function List({ scroll, enabled }: { scroll: (animated: boolean) => void; enabled?: boolean }) {
  useGlobalTabScrollToTop('markets', scroll, enabled);
  return null;
}

describe('pressing the tab that is shown', () => {
  it('scrolls the list that came last, and only while it is in charge', async () => {
    const [first, second] = [jest.fn(), jest.fn()];
    const tree = (hasFirst: boolean, isSecondEnabled: boolean) => (
      <GlobalTabReselectProvider>
        <Bar />
        <List scroll={second} enabled={isSecondEnabled} key="second" />
        {hasFirst && <List scroll={first} key="first" />}
      </GlobalTabReselectProvider>
    );
    const { rerender } = await renderSettled(tree(true, false));
    rerender(tree(true, true));
    reselect('markets');
    expect([first.mock.calls.length, second.mock.calls.length]).toEqual([0, 1]);
    rerender(tree(false, true));
    reselect('markets');
    reselect('sports');
    expect(second).toHaveBeenCalledTimes(2);
    rerender(tree(false, false));
    reselect('markets');
    expect(second).toHaveBeenCalledTimes(2);
  });

  it('does nothing outside the tabs', async () => {
    const scroll = jest.fn();
    await renderSettled(
      <>
        <Bar />
        <List scroll={scroll} />
      </>,
    );
    reselect('markets');
    expect(scroll).not.toHaveBeenCalled();
  });
});
