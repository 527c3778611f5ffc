import { act, render, screen } from '@testing-library/react';
import type { Stack } from 'expo-router';
import type { ComponentProps } from 'react';
import { renderSettled } from '@/ui/controls/renderSettled';
import { NativeStackSearchBar } from './NativeStackSearchBar';
import { PredictionSmartSearchHeader } from './PredictionSmartSearchHeader';

type NativeProps = ComponentProps<typeof Stack.SearchBar>;
let native: NativeProps;
jest.mock('expo-router', () => ({
  Stack: {
    SearchBar(props: NativeProps) {
      native = props;
      return null;
    },
  },
}));

const ignore = () => undefined;

test.each([
  [true, 'rain', 1, 0],
  [false, 'rain', 0, 1],
  [false, '', 0, 0],
])('loading %s with "%s": %s spinner, %s clear control', async (isLoading, query, spinners, clears) => {
  const field = { placeholder: 'Search', onQueryChange: ignore, onClear: ignore };
  await renderSettled(<PredictionSmartSearchHeader {...field} isLoading={isLoading} query={query} />);
  const count = (name: string) => screen.queryAllByTestId(`prediction.search.${name}`).length;
  expect([count('spinner'), count('clear'), count('close')]).toEqual([spinners, clears, 0]);
});

test('the native field holds what the screen holds, and is never written while somebody types', () => {
  jest.useFakeTimers();
  const commands = { focus: jest.fn(), setText: jest.fn() };
  const heard = jest.fn();
  const colors = { tintColor: '#000', textColor: '#000', hintTextColor: '#000' };
  const bar = (value: string, autoFocus?: boolean) => (
    <NativeStackSearchBar {...colors} {...{ value, autoFocus }} placeholder="Search" onChangeText={heard} />
  );
  const wait = (milliseconds: number) => act(() => jest.advanceTimersByTime(milliseconds));
  const appear = () => {
    act(() => {
      if (native.ref) native.ref.current = commands as never;
    });
    wait(20);
  };
  const { rerender, unmount } = render(bar('ra'));
  appear();
  expect([commands.setText.mock.calls, commands.focus.mock.calls.length]).toEqual([[['ra']], 1]);
  wait(300);
  expect(commands.focus).toHaveBeenCalledTimes(2);

  act(() => native.onChangeText?.({ nativeEvent: { text: 'rai' } } as never));
  rerender(bar('rai'));
  wait(20);
  expect(commands.setText).toHaveBeenCalledTimes(1);
  rerender(bar('rain'));
  wait(20);
  expect(commands.setText).toHaveBeenLastCalledWith('rain');
  act(() => native.onCancelButtonPress?.({} as never));
  expect(heard.mock.calls).toEqual([['rai'], ['']]);

  unmount();
  commands.focus.mockClear();
  render(bar('', false));
  appear();
  wait(300);
  expect(commands.focus).not.toHaveBeenCalled();
  jest.useRealTimers();
});
