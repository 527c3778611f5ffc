import { act, render } from '@testing-library/react-native';
import { AccessibilityInfo } from 'react-native';
import { AlertText } from '@/ui/feedback/AlertText';
import { releaseAllToasts, releaseToast } from '@/ui/feedback/heldToasts';
import { showErrorToast, showSuccessToast } from '@/ui/feedback/showToast';
import { ToastDeck } from '@/ui/feedback/ToastDeck';
import { Text } from '@/ui/text/Text';

/** Long enough to be heard. */
const listen = () => act(() => new Promise<void>((resolve) => setTimeout(resolve, 600)));

test('TalkBack says an error as it appears, and a toast once, however often others cover it', async () => {
  const said = jest.spyOn(AccessibilityInfo, 'announceForAccessibility');
  const told = () => said.mock.calls.flat();
  const screen = await render(<AlertText>That code is wrong.</AlertText>);
  await screen.rerender(<AlertText>That code has expired.</AlertText>);
  expect(told()).toEqual(['That code is wrong.', 'That code has expired.']);

  said.mockClear();
  await screen.rerender(<ToastDeck position="top-center" />);
  await act(async () => showSuccessToast('Saved', { description: 'In your list' }));
  await listen();
  await act(async () => showErrorToast('No connection', { id: 'error' }));
  await listen();
  await act(async () => releaseToast('error'));
  expect(told()).toEqual(['Saved. In your list', 'No connection']);
  await act(async () => releaseAllToasts());
});

test('TalkBack says a text anew that changes, as long as it is told to', async () => {
  const screen = await render(<Text aria-live="polite">$25</Text>);
  expect(screen.getByText('$25')).toHaveProp('accessibilityLiveRegion', 'polite');
  await screen.rerender(<Text aria-live="off">$250</Text>);
  expect(screen.getByText('$250')).toHaveProp('accessibilityLiveRegion', 'none');
});
