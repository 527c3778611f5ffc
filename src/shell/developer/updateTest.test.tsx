import { act, fireEvent, render, screen } from '@testing-library/react';
import { initialWindowMetrics, SafeAreaProvider } from 'react-native-safe-area-context';
import { UpdateTestScreen } from './UpdateTestScreen';

afterEach(() => jest.useRealTimers());

const press = (button: string) => fireEvent.click(screen.getByTestId(`developer.updates.${button}`));
const wait = (ms: number) => act(() => jest.advanceTimersByTime(ms));
const progress = () => screen.queryByRole('progressbar')?.getAttribute('aria-valuenow');

test('a simulated download ends ready after thirteen steps, unless something else is shown before', () => {
  jest.useFakeTimers();
  const { unmount } = render(
    <SafeAreaProvider initialMetrics={initialWindowMetrics}>
      <UpdateTestScreen />
    </SafeAreaProvider>,
  );
  press('download');
  wait(1800);
  expect(progress()).toBe('96');
  press('download');
  wait(150);
  expect(progress()).toBe('8');
  wait(1800);
  expect(screen.getByText('Update ready')).toBeVisible();

  press('download');
  wait(300);
  press('reset');
  wait(3000);
  expect(screen.getByText('Tap a button below to preview')).toBeVisible();

  press('download');
  unmount();
  // What else was running ends by itself.
  wait(1000);
  expect(jest.getTimerCount()).toBe(0);
});
