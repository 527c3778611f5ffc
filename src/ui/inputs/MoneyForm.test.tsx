import { slide } from '@test/slide';
import { act, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { SwipeActionSlider } from '@/ui/keyboard/SwipeActionSlider';
import { Text } from '@/ui/text/Text';
import { MoneyForm, MoneyFormButton, MoneyFormText } from './MoneyForm';

const METRICS = {
  frame: { x: 0, y: 0, width: 360, height: 640 },
  insets: { top: 0, right: 0, bottom: 0, left: 0 },
};

type Measured = Element & { __reactLayoutHandler?: (event: object) => void };

/** Nothing is laid out in these tests. */
const layOut = (element: Measured | null, height: number) =>
  act(() => element?.__reactLayoutHandler?.({ nativeEvent: { layout: { x: 0, y: 0, width: 320, height } } }));

test('a slide confirms nothing as long as something that the form says is out of sight', async () => {
  const onConfirm = jest.fn();
  const makeRoom = jest.fn();
  render(
    <SafeAreaProvider initialMetrics={METRICS}>
      <MoneyForm makeRoom={makeRoom}>
        <MoneyFormText testID="text">
          <Text>Fee: $0.16</Text>
        </MoneyFormText>
        <SwipeActionSlider action={{ title: 'Slide to buy', onConfirm, testID: 'slider' }} />
      </MoneyForm>
    </SafeAreaProvider>,
  );
  const text = screen.getByTestId('text');
  const showMore = () => screen.queryByTestId('form.more');

  layOut(text.firstElementChild, 400);
  expect(showMore()).toBeNull();
  // A notice above and large text can leave it no room at all.
  layOut(text, 0);
  expect(showMore()).toBeVisible();
  layOut(text, 200);
  expect(showMore()).toBeVisible();
  slide(screen.getByTestId('slider'));
  // It shows for a moment that it was slid.
  await waitFor(() => expect(showMore()).toBeNull());
  await waitFor(() => expect(showMore()).toBeVisible());
  expect(onConfirm).not.toHaveBeenCalled();
  fireEvent.click(screen.getByTestId('form.more'));
  expect(makeRoom).toHaveBeenCalledTimes(1);

  layOut(text, 400);
  expect(showMore()).toBeNull();
  slide(screen.getByTestId('slider'));
  await waitFor(() => expect(onConfirm).toHaveBeenCalledTimes(1));
});

test('a second tap on "Continue" does not confirm what has taken its place', async () => {
  const onConfirm = jest.fn();
  const label = 'Sell for $9.64';
  render(
    <MoneyForm>
      <MoneyFormText testID="text">
        <Text>You receive $9.64</Text>
      </MoneyFormText>
      <MoneyFormButton isFinal onPress={onConfirm}>
        {label}
      </MoneyFormButton>
    </MoneyForm>,
  );
  const text = screen.getByTestId('text');
  layOut(text.firstElementChild, 400);
  layOut(text, 200);
  fireEvent.click(screen.getByRole('button', { name: 'Continue' }));
  layOut(text, 400);
  const confirm = screen.getByRole('button', { name: label });
  fireEvent.click(confirm);
  expect(onConfirm).not.toHaveBeenCalled();
  await waitFor(() => expect(confirm).toBeEnabled());
  fireEvent.click(confirm);
  expect(onConfirm).toHaveBeenCalledTimes(1);
});

const BUSY = 'Getting quote';
test.each([
  ['the stake that it waits for is out of sight', { disabled: true }, 'Continue'],
  ['a quote is on its way', { loading: true }, BUSY],
])('a button that can confirm nothing yet, because %s, is no dead "Continue"', (_, state, label) => {
  render(
    <MoneyForm>
      <MoneyFormText testID="text">
        <Text>Stake</Text>
      </MoneyFormText>
      <MoneyFormButton isFinal {...state}>
        {BUSY}
      </MoneyFormButton>
    </MoneyForm>,
  );
  const text = screen.getByTestId('text');
  layOut(text.firstElementChild, 400);
  layOut(text, 200);
  const [button] = screen.getAllByRole('button');
  expect(button).toHaveTextContent(label);
  expect(button?.getAttribute('aria-disabled') === 'true').toBe(label !== 'Continue');
});
