import { act, fireEvent, render, screen } from '@testing-library/react';
import { View } from 'react-native';
import { PagerView } from './PagerView';
import type { PagerHandle } from './pagerProps';
import { usePagerProgress } from './usePagerProgress';

const WIDTH = 400;
beforeEach(() => jest.spyOn(HTMLElement.prototype, 'clientWidth', 'get').mockReturnValue(WIDTH));
afterEach(() => jest.restoreAllMocks());

const pager: { current: PagerHandle | null } = { current: null };
let told: number[];
let position: () => number;

/** Three pages, beginning with the second. */
function Pages() {
  const progress = usePagerProgress(1);
  position = () => progress.position.get();
  return (
    <PagerView
      ref={pager}
      testID="pager"
      initialPage={1}
      onPageSelected={({ nativeEvent }) => void told.push(nativeEvent.position)}
      {...progress.pagerEvents}
    >
      {['a', 'b', 'c'].map((name) => (
        <View key={name} testID={name} />
      ))}
    </PagerView>
  );
}

function start() {
  told = [];
  render(<Pages />);
  const strip = screen.getByTestId('pager').firstElementChild as HTMLElement;
  return {
    strip,
    send: (move: (pager: PagerHandle) => void) => act(() => pager.current && move(pager.current)),
    scroll(pages: number) {
      strip.scrollLeft = pages * WIDTH;
      fireEvent.scroll(strip);
    },
    reachable: () => ['a', 'b', 'c'].filter((name) => !screen.getByTestId(name).closest('[inert]')),
  };
}

it('begins at its page, and selects another once a swipe has come to rest there', () => {
  const { strip, scroll, reachable } = start();
  expect([strip.scrollLeft, reachable()]).toEqual([WIDTH, ['b']]);
  fireEvent.wheel(strip, { deltaX: 10 });
  scroll(1.6);
  expect([told, position()]).toEqual([[], 1.6]);
  scroll(2);
  expect([told, reachable()]).toEqual([[2], ['c']]);
  // Swiped half-way and let go.
  scroll(1.7);
  scroll(2);
  expect(told).toEqual([2]);
});

it('selects no page that it only passes on its way, unless somebody stops it there', () => {
  const { strip, scroll, send } = start();
  send((pager) => pager.setPageWithoutAnimation(2));
  // The browser is still scrolling there.
  jest.spyOn(strip, 'scrollTo').mockImplementation(() => undefined);
  send((pager) => pager.setPage(0));
  scroll(1);
  scroll(0);
  expect(told).toEqual([2, 0]);
  send((pager) => pager.setPage(2));
  fireEvent.wheel(strip, { deltaX: 10 });
  scroll(1);
  expect(told).toEqual([2, 0, 2, 1]);
});
