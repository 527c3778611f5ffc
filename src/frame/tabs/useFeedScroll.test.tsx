import { fireEvent, render, screen, waitFor } from '@testing-library/react';
import { useEffect, useEffectEvent } from 'react';
import Animated from 'react-native-reanimated';
import { NewRowsPrompt } from '@/ui/lists/NewRowsPrompt';
import { GlobalTabBarMotionProvider } from './tabBarMotion';
import { useFeedScroll } from './useFeedScroll';

jest.mock('expo-router', () => ({ useIsFocused: () => true }));

function Feed() {
  const { onScroll, onHeaderHeight, headerRoom } = useFeedScroll({ isActive: true, startsAtTop: true });
  const layOut = useEffectEvent(() => onHeaderHeight(180));
  useEffect(() => layOut(), []);
  return (
    <>
      <Animated.ScrollView onScroll={onScroll} testID="list" />
      <NewRowsPrompt count={3} label="3 new" headerRoom={headerRoom} onPress={jest.fn()} testID="prompt" />
    </>
  );
}

test('the prompt for new rows leaves free what is in sight of the header', async () => {
  render(<Feed />, { wrapper: GlobalTabBarMotionProvider });
  const isAt = (y: number) =>
    waitFor(() => {
      const place = screen.getByTestId('prompt').closest(`[style*="translateY(${y}px)"]`);
      expect(place).not.toBeNull();
    });
  const scrollTo = (scrollTop: number) => {
    const list = screen.getByTestId('list');
    for (const [name, value] of Object.entries({ scrollTop, scrollHeight: 1000, offsetHeight: 600 })) {
      Object.defineProperty(list, name, { configurable: true, value });
    }
    fireEvent.scroll(list);
  };
  await isAt(180);
  scrollTo(100);
  await isAt(80);
  scrollTo(300);
  await isAt(0);
});
