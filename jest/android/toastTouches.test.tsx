import { act, render, screen, waitFor } from '@testing-library/react-native';
import { StyleSheet, type ViewStyle } from 'react-native';
import { showInfoToast } from '@/ui/feedback/showToast';
import { ToastLayer } from '@/ui/feedback/ToastLayer';
import { dismissAllToasts } from '@/ui/feedback/toastLayer';

type View = ReturnType<typeof screen.getByText>;

const styleOf = ({ props }: View): ViewStyle => StyleSheet.flatten(props.style) ?? {};

/** The gesture root's Android side knows no `pointerEvents`. */
const takesTouches = (view: View) =>
  view.type === 'RNGestureHandlerRootView' ||
  !/none/.test(view.props.pointerEvents ?? styleOf(view).pointerEvents ?? 'auto');

test('a touch beside a toast reaches what lies below', async () => {
  await render(<ToastLayer />);
  await act(async () => showInfoToast('Transfer in progress', { duration: Number.POSITIVE_INFINITY }));
  const framesOf = (view: View | null): View[] => (view ? [...framesOf(view.parent), view] : []);
  const firstTaker = () => {
    // The layer, which stands in the test's own root, takes only what one of its children takes.
    const [, _layer, ...frames] = framesOf(screen.getByText('Transfer in progress'));
    const taker = frames.find(takesTouches);
    return taker && { type: taker.type, ...styleOf(taker) };
  };
  // As tall as the toast, which is told this height here. Swipes need the gesture root.
  await waitFor(() =>
    expect(firstTaker()).toEqual({ type: 'RNGestureHandlerRootView', width: '100%', height: 100 }),
  );
  await act(async () => dismissAllToasts());
});
