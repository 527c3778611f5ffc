import { renderApp } from '@test/renderApp';
import { act, screen, waitFor } from '@testing-library/react';
import { type SharedValue, useSharedValue } from 'react-native-reanimated';
import { Text } from '@/ui/text/Text';
import { useNearbyRows } from './useNearbyRows';

const ROWS = Array.from({ length: 130 }, (_, index) => index);
let scrollY: SharedValue<number>;

function Rows() {
  scrollY = useSharedValue(0);
  const { groups } = useNearbyRows(ROWS, scrollY);
  return groups.map(({ rows, room }) =>
    room === undefined ? rows.map((row) => <Text key={row}>{`row ${row}`}</Text>) : null,
  );
}
const shown = () =>
  screen.queryAllByText(/^row \d+$/).map(({ textContent }) => Number(textContent?.slice(4)));

test('of many rows, only those near the shown part of the page are drawn', async () => {
  jest.spyOn(document.documentElement, 'clientHeight', 'get').mockReturnValue(800);
  await renderApp(<Rows />);
  await screen.findByText('row 0');
  const atTop = shown();
  expect([atTop[0], atTop.length < 70]).toEqual([0, true]);
  // Far down, past half of the rows.
  act(() => scrollY.set(84 * 100));
  await waitFor(() => expect(shown()).toContain(100));
  expect(shown()).not.toContain(0);
  act(() => scrollY.set(0));
  await waitFor(() => expect(shown()).toEqual(atTop));
});
