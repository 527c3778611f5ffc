import { act, fireEvent, render, renderHook, screen, waitFor } from '@testing-library/react';
import { type ReactElement, useState } from 'react';
import {
  initialWindowMetrics,
  SafeAreaInsetsContext,
  SafeAreaProvider,
} from 'react-native-safe-area-context';
import { subscribeToBackButton } from '@/platform/backButton';
import { renderSettled } from '@/ui/controls/renderSettled';
import { NumberKeyboard, type NumberKeyboardProps } from './NumberKeyboard';
import {
  NumberKeyboardProvider,
  useNumberKeyboard,
  useOptionalNumberKeyboard,
} from './NumberKeyboardProvider';
import { NumberKeyboardSheet } from './NumberKeyboardSheet';
import { useDebounce } from './useDebounce';

jest.mock('@/platform/backButton', () => ({ subscribeToBackButton: jest.fn(() => () => undefined) }));

const press = (name: string | RegExp) => fireEvent.click(screen.getByRole('button', { name }));

const draw = (piece: ReactElement) =>
  renderSettled(<SafeAreaProvider initialMetrics={initialWindowMetrics}>{piece}</SafeAreaProvider>);

const calls: string[] = [];
beforeEach(() => {
  calls.length = 0;
});
afterEach(() => {
  jest.useRealTimers();
});

function Owner({ start = '', ...rest }: Partial<NumberKeyboardProps> & { start?: string }) {
  const [value, setValue] = useState(start);
  return (
    <NumberKeyboard
      {...rest}
      value={value}
      onChange={(text) => {
        calls.push(`change ${text}`);
        setValue(text);
      }}
      onKeyPress={(key) => calls.push(`key ${key}`)}
      onDelete={() => calls.push('delete')}
    />
  );
}

let keyboard: ReturnType<typeof useNumberKeyboard>;
function Borrower() {
  keyboard = useNumberKeyboard();
  return null;
}

describe('NumberKeyboard', () => {
  it('hands over the text first, then reports the key, and drops a second point', async () => {
    await draw(<Owner />);
    press('Decimal point');
    press('Decimal point');
    press('5');
    press('Delete');
    expect(calls).toEqual(['change 0.', 'key .', 'change 0.5', 'key 5', 'change 0.', 'delete']);
  });

  it('deletes one character by a slow press, and goes on while the key is held', async () => {
    await draw(<Owner start="12345678" />);
    jest.useFakeTimers();
    const holdFor = (milliseconds: number) => {
      const key = screen.getByRole('button', { name: 'Delete' });
      fireEvent.mouseDown(key);
      for (let held = 0; held < milliseconds; held += 10) act(() => jest.advanceTimersByTime(10));
      fireEvent.mouseUp(key);
    };
    holdFor(550);
    expect(calls).toEqual(['change 1234567', 'delete']);
    calls.length = 0;
    holdFor(800);
    expect(calls).toHaveLength(8);
  });

  it('does nothing while disabled, and has no point for whole numbers', async () => {
    const onPress = jest.fn();
    await draw(
      <Owner
        disabled
        allowsDecimals={false}
        presets={[{ label: '$10', onPress }]}
        rightAction={{ onPress }}
        accessoryItems={[{ key: 'scan', content: null, accessibilityLabel: 'Scan', onPress }]}
      />,
    );
    for (const name of ['7', 'Delete', '$10', 'right action', 'Scan']) press(name);
    expect(screen.queryByRole('button', { name: 'Decimal point' })).toBeNull();
    expect(onPress).not.toHaveBeenCalled();
    expect(calls).toEqual([]);
  });

  it('hears the computer’s keys and what is pasted, the newest keyboard only', async () => {
    await draw(
      <>
        <Owner start="1" />
        <Owner start="2" />
        <input aria-label="Search" />
      </>,
    );
    fireEvent.keyDown(document.body, { key: '5' });
    fireEvent.keyDown(screen.getByLabelText('Search'), { key: '6' });
    fireEvent.keyDown(document.body, { key: '7', ctrlKey: true });
    fireEvent.paste(document.body, { clipboardData: { getData: () => '$1,000' } });
    fireEvent.paste(document.body, { clipboardData: { getData: () => 'hello' } });
    expect(calls).toEqual(['change 25', 'key 5', 'change 1000']);
  });

  it('takes no pasted fraction where only whole numbers can be typed', async () => {
    await draw(<Owner allowsDecimals={false} />);
    for (const text of ['1.5', '0,5', '1,500']) {
      fireEvent.paste(document.body, { clipboardData: { getData: () => text } });
    }
    expect(calls).toEqual(['change 1500']);
  });
});

describe('the keyboard over all screens', () => {
  const config = { onKeyPress: () => undefined, onDelete: () => undefined };
  const dismissButton = () => screen.queryByRole('button', { name: 'Dismiss number keyboard' });
  const screenOf = (person: string) => (
    <SafeAreaProvider initialMetrics={initialWindowMetrics}>
      <NumberKeyboardProvider person={person}>
        <Borrower />
      </NumberKeyboardProvider>
    </SafeAreaProvider>
  );

  it('tells the screen once that it was dismissed, however often it is pressed', async () => {
    await renderSettled(screenOf('ada'));
    expect(dismissButton()).toBeNull();
    const [onDismiss, onClose] = [jest.fn(), jest.fn()];
    act(() => keyboard.showKeyboard({ ...config, onDismiss, onClose, showDismissControl: true }));
    const backdrop = dismissButton();
    await screen.findByRole('button', { name: 'Done' });
    press('Done');
    if (backdrop) fireEvent.click(backdrop);
    await waitFor(() => expect(onDismiss).toHaveBeenCalledTimes(1));
    expect(onClose).not.toHaveBeenCalled();
    expect(dismissButton()).toBeNull();
  });

  it('tells the screen that was dismissed, not the one that borrows it next', async () => {
    await renderSettled(screenOf('ada'));
    const [first, next] = [jest.fn(), jest.fn()];
    act(() => keyboard.showKeyboard({ ...config, onDismiss: first }));
    const backdrop = dismissButton();
    if (backdrop) fireEvent.click(backdrop);
    act(() => keyboard.showKeyboard({ ...config, onDismiss: next }));
    await waitFor(() => expect(first).toHaveBeenCalledTimes(1));
    expect(next).not.toHaveBeenCalled();
  });

  it('goes by the back button, which leaves the screen only after that', async () => {
    const listeners = new Set<() => boolean>();
    jest.mocked(subscribeToBackButton).mockImplementation((listener) => {
      listeners.add(listener);
      return () => listeners.delete(listener);
    });
    await renderSettled(screenOf('ada'));
    expect(listeners.size).toBe(0);
    const onDismiss = jest.fn();
    act(() => keyboard.showKeyboard({ ...config, onDismiss }));
    expect(listeners.size).toBe(1);
    act(() => {
      for (const isTaken of [...listeners].map((listener) => listener())) expect(isTaken).toBe(true);
    });
    expect(dismissButton()).toBeNull();
    expect(listeners.size).toBe(0);
    await waitFor(() => expect(onDismiss).toHaveBeenCalledTimes(1));
  });

  it('hides silently, and is gone with the person who typed', async () => {
    const { rerender } = await renderSettled(screenOf('ada'));
    const onDismiss = jest.fn();
    act(() => keyboard.showKeyboard({ ...config, onDismiss }));
    act(() => keyboard.hideKeyboard());
    expect(dismissButton()).toBeNull();
    act(() => keyboard.showKeyboard({ ...config, onDismiss, presets: [{ label: '$900' }] }));
    expect(await screen.findByText('$900')).toBeVisible();
    rerender(screenOf('bo'));
    expect(dismissButton()).toBeNull();
    expect(screen.queryByText('$900')).toBeNull();
    expect(onDismiss).not.toHaveBeenCalled();
  });

  it('is missed loudly, or quietly where that is allowed', () => {
    expect(() => render(<Borrower />)).toThrow(
      'useNumberKeyboard must be used within NumberKeyboardProvider',
    );
    expect(renderHook(() => useOptionalNumberKeyboard()).result.current).toBeNull();
  });
});

it('hands a sheet’s number over once, though the sheet takes its time to close', async () => {
  const [onConfirm, onClose] = [jest.fn(), jest.fn()];
  await draw(<NumberKeyboardSheet request={{ value: '0.', onConfirm }} onClose={onClose} />);
  press('5');
  press('Confirm');
  press('Confirm');
  expect(onConfirm.mock.calls).toEqual([['0.5']]);
  expect(onClose).toHaveBeenCalledTimes(1);
});

it('leaves the room for the system’s bar to its sheet, which makes it for every content', async () => {
  const { container } = await renderSettled(
    <SafeAreaInsetsContext value={{ top: 0, right: 0, bottom: 48, left: 0 }}>
      <NumberKeyboardSheet onClose={jest.fn()} />
    </SafeAreaInsetsContext>,
  );
  const isPadded = (view: Element) => getComputedStyle(view).paddingBottom === '48px';
  expect([...container.querySelectorAll('*')].filter(isPadded)).toEqual([]);
});

it('shows a value only after it has stayed the same', () => {
  jest.useFakeTimers();
  const { result, rerender } = renderHook(({ value }) => useDebounce(value, 300), {
    initialProps: { value: 'a' },
  });
  for (const value of ['b', 'c']) {
    rerender({ value });
    act(() => jest.advanceTimersByTime(200));
    expect(result.current).toBe('a');
  }
  act(() => jest.advanceTimersByTime(100));
  expect(result.current).toBe('c');
});
