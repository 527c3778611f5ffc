import { act, fireEvent, screen } from '@testing-library/react';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { renderSettled } from '@/ui/controls/renderSettled';
import { InputActionModal } from './InputActionModal';
import type { InputActionControl, InputActionModalConfig } from './modalConfig';
import { getControlVariant, getNextOption, tint } from './modalRules';

jest.mock('expo-router/react-navigation', () => ({ HeaderHeightContext: require('react').createContext(0) }));

const metrics = {
  frame: { x: 0, y: 0, width: 390, height: 844 },
  insets: { top: 47, right: 0, bottom: 34, left: 0 },
};
const modal = (config: InputActionModalConfig) => (
  <SafeAreaProvider initialMetrics={metrics}>
    <InputActionModal {...config} />
  </SafeAreaProvider>
);
const show = (config: InputActionModalConfig) => renderSettled(modal(config));
const press = (name: string) => fireEvent.click(screen.getByRole('button', { name }));
const control = (key: string, values: string[], value = ''): InputActionControl => ({
  key,
  value,
  options: values.map((one) => ({ value: one.replace('!', ''), disabled: one.endsWith('!') })),
});

test.each([
  ['side', ['Buy', 'Sell'], 'action'],
  ['type', ['Market', 'Limit'], 'mode'],
  ['side', ['YES', 'NO'], 'outcome'],
  ['side', ['Up', 'Down'], 'pill'],
  ['answer', ['yes', 'no'], 'pill'],
])('the control "%s" with %j is drawn as %s', (key, values, variant) => {
  expect(getControlVariant(control(key, values))).toBe(variant);
});

test.each([
  [['market', 'limit'], 'limit', 'market'],
  [['market', 'limit!', 'stop'], 'market', 'stop'],
  [['market!', 'limit', 'stop'], 'unknown', 'limit'],
  [['market', 'limit!'], 'market', undefined],
])('the order types %j go on from %s to %s', (values, value, next) => {
  expect(getNextOption(control('mode', values, value))?.value).toBe(next);
});

test('only a six-digit colour takes an alpha', () => {
  expect(['#112233', '#123', 'rgb(1,2,3)'].map((color) => tint(color, '14'))).toEqual([
    '#11223314',
    '#123',
    'rgb(1,2,3)',
  ]);
});

test('a keypad that is put away leaves the action, and comes back for the amount', async () => {
  const [onKeyPress, onDismiss, onVisibleChange] = [jest.fn(), jest.fn(), jest.fn()];
  await show({
    amount: {
      prefix: '$',
      estimateValue: '~ 2 SOL',
      supportingText: 'Resting',
      keyboardSupportingText: 'Typing',
    },
    keyboard: { collapsible: true, onKeyPress, onDelete: jest.fn(), onDismiss, onVisibleChange },
    swipeAction: { title: 'Slide' },
  });
  expect(screen.getByTestId('input-action.amount')).toHaveTextContent(/^\$0.*≈2 SOLTyping$/);
  expect(screen.queryByTestId('input-action.close')).toBeNull();
  const slider = screen.getByTestId('input-action.submit');
  press('7');
  expect(onKeyPress.mock.calls).toEqual([['7']]);

  press('Done');
  expect(onDismiss).toHaveBeenCalledTimes(1);
  expect(screen.queryByTestId('number-keyboard')).toBeNull();
  expect(screen.getByTestId('input-action.supporting')).toHaveTextContent('Resting');
  expect(screen.getByTestId('input-action.submit')).toBe(slider);
  press('Edit amount');
  expect(screen.getByTestId('number-keyboard')).toBeInTheDocument();
  expect(onVisibleChange.mock.calls).toEqual([[false], [true]]);
});

type Measured = Element & { __reactLayoutHandler?: (event: object) => void };

/** Nothing is laid out in these tests. */
const layOut = (element: Measured | null | undefined, height: number) =>
  act(() => element?.__reactLayoutHandler?.({ nativeEvent: { layout: { x: 0, y: 0, width: 320, height } } }));

test('a keypad that has made room comes back for whoever is told to edit the amount', async () => {
  const onPress = jest.fn();
  const entry = { amount: { value: '10' }, keyboard: { onKeyPress: jest.fn(), onDelete: jest.fn() } };
  const { rerender } = await show({ ...entry, swipeAction: { title: 'Slide' } });
  const text = screen.getByTestId('input-action.amount').closest('[class*="overflow"]');
  layOut(text?.firstElementChild, 400);
  layOut(text, 200);
  press('Continue');
  expect(screen.queryByTestId('number-keyboard')).toBeNull();

  const edit = { title: 'Lower it', presentation: 'action', onPress, showsKeypad: true } as const;
  rerender(modal({ ...entry, swipeAction: edit }));
  press('Lower it');
  expect(onPress).toHaveBeenCalledTimes(1);
  expect(screen.getByTestId('number-keyboard')).toBeInTheDocument();
});

test.each([false, true])('says the amount with every key (placing an order: %p)', async (placing) => {
  await show({ placing, amount: { prefix: '$', value: '25' }, swipeAction: { title: 'Slide' } });
  const amounts = screen.getAllByText('$25').filter((amount) => !amount.closest('[aria-hidden="true"]'));
  expect(amounts.map((amount) => amount.getAttribute('aria-live'))).toEqual(['polite']);
});

test('an order has its type, side and presets once each', async () => {
  const [onValueChange, onPress] = [jest.fn(), jest.fn()];
  await show({
    placing: true,
    controls: [
      { ...control('mode', ['market', 'limit'], 'market'), onValueChange },
      { ...control('side', ['YES', 'NO'], 'YES'), onValueChange },
    ],
    keyboard: {
      onKeyPress: jest.fn(),
      onDelete: jest.fn(),
      inlinePresets: true,
      presets: [{ label: '$5' }, { label: 'MAX', onPress }],
    },
  });
  press('Order type, market');
  for (const side of screen.getAllByRole('radio')) fireEvent.click(side);
  expect(onValueChange.mock.calls).toEqual([['limit'], ['NO']]);
  press('MAX');
  expect(onPress).toHaveBeenCalledTimes(1);
  expect(screen.getByRole('button', { name: '$5' })).toHaveAttribute('aria-disabled', 'true');
  expect(screen.queryByRole('button', { name: 'Done' })).toBeNull();
});

test('Escape closes it, unless a menu above has taken the key', async () => {
  const onClose = jest.fn();
  await show({ title: 'Buy', onClose });
  const takeKey = (event: Event) => event.preventDefault();
  document.addEventListener('keydown', takeKey);
  fireEvent.keyDown(document.body, { key: 'Escape' });
  document.removeEventListener('keydown', takeKey);
  expect(onClose).not.toHaveBeenCalled();
  fireEvent.keyDown(document.body, { key: 'Escape' });
  expect(onClose).toHaveBeenCalledTimes(1);
});
