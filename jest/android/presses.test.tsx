import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { getAnimatedStyle } from 'react-native-reanimated';
import { MotionPressable } from '@/ui/motion/MotionPressable';

/** Its types are those of the browser's form, where it does nothing. */
const readStyle = getAnimatedStyle as unknown as (view: object) => object;

// In the browser other code moves what is pressed.
test('a control shrinks and dims under a finger', async () => {
  await render(<MotionPressable testID="card" />);
  const styleAfter = async (event: string) => {
    await fireEvent(screen.getByTestId('card'), event);
    await act(() => new Promise((resolve) => setTimeout(resolve, 250)));
    return readStyle(screen.getByTestId('card'));
  };
  expect(await styleAfter('pressIn')).toMatchObject({ opacity: 0.92, transform: [{ scale: 0.975 }] });
  expect(await styleAfter('pressOut')).toMatchObject({ opacity: 1, transform: [{ scale: 1 }] });
});
