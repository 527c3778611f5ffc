import { act, fireEvent, screen } from '@testing-library/react';
import { SafeAreaInsetsContext } from 'react-native-safe-area-context';
import { GLOBAL_DESTINATION_LABELS } from '@/frame/tabs/destinations';
import { useBottomTabVisibilityStore } from '@/frame/tabs/tabVisibility';
import { renderSettled } from '@/ui/controls/renderSettled';
import {
  getIndicator,
  getItemTransform,
  getSelectionAt,
  getSurfaceScale,
  getTrack,
  INDICATOR_INSET,
  MINIMIZED_HORIZONTAL_INSET as INSET,
  TRACK_INSET,
} from './glassTabGeometry';
import { NuvraGlassTabBar } from './NuvraGlassTabBar';
import { NuvraTabIcon } from './NuvraTabIcon';

describe('the bar’s geometry, with five slots of 70 points', () => {
  it('fills its whole width while it is full', () => {
    expect(getItemTransform(70, 5, 0, 4)).toEqual({ factor: 1, translateX: 0 });
    expect(getIndicator(70, 5, 0, 1)).toMatchObject({
      width: 70 - 2 * INDICATOR_INSET,
      translateX: 70 + INDICATOR_INSET,
    });
    expect(getSurfaceScale(70, 5, 0)).toEqual({ scaleX: 1, scaleY: 1 });
  });

  it('keeps every mark in the middle of its narrower slot while it is small', () => {
    const { slot, start } = getTrack(70, 5, 1);
    expect(start).toBe(INSET);
    for (const index of [0, 1, 2, 3, 4]) {
      const centre = 70 * (index + 0.5) + getItemTransform(70, 5, 1, index).translateX;
      expect(centre).toBeCloseTo(start + slot * (index + 0.5));
    }
  });

  it('never divides by nothing', () => {
    expect(getTrack(0, 5, 1).width).toBe(1);
    expect(getItemTransform(0, 5, 1, 0).translateX).toBe(0);
  });

  it.each([0, 1])('puts the chosen place under the finger and holds it at the ends (size %d)', (progress) => {
    const { slot, start } = getTrack(70, 5, progress);
    expect(getSelectionAt(TRACK_INSET + start + slot * 2.5, 70, 5, progress)).toBeCloseTo(2);
    expect(getSelectionAt(-100, 70, 5, progress)).toBe(0);
    expect(getSelectionAt(1000, 70, 5, progress)).toBe(4);
  });
});

it('tells which tab is chosen, opens the pressed one, and is out of reach while hidden', async () => {
  const onPress = jest.fn();
  await renderSettled(
    <SafeAreaInsetsContext value={{ top: 0, right: 0, bottom: 24, left: 0 }}>
      <NuvraGlassTabBar activeDestination="markets" labels={GLOBAL_DESTINATION_LABELS} onPress={onPress} />
    </SafeAreaInsetsContext>,
  );
  expect(screen.getAllByRole('tab')).toHaveLength(5);
  expect(screen.getByRole('tab', { selected: true })).toHaveAccessibleName('Markets');
  fireEvent.click(screen.getByRole('tab', { name: 'Social' }));
  expect(onPress).toHaveBeenCalledWith('feed');
  const { setHidden } = useBottomTabVisibilityStore.getState();
  act(() => setHidden(true, 'test'));
  expect(screen.queryAllByRole('tab')).toHaveLength(0);
  act(() => setHidden(false, 'test'));
  expect(screen.getAllByRole('tab')).toHaveLength(5);
});

it('shows a picture on the portfolio tab only, and its mark when the picture is broken', async () => {
  const icon = (name: 'markets' | 'portfolio', avatarUri: string) => (
    <NuvraTabIcon name={name} avatarUri={avatarUri} size={26} color="black" />
  );
  const { rerender } = await renderSettled(icon('markets', 'https://pictures.test/ada.png'));
  expect(screen.queryByTestId('tabIcon.avatar')).toBeNull();
  rerender(icon('portfolio', 'https://pictures.test/ada.png'));
  fireEvent.error(screen.getByTestId('tabIcon.avatar').querySelector('img') ?? document.body);
  expect(screen.queryByTestId('tabIcon.avatar')).toBeNull();
  expect(screen.getByTestId('tabIcon.portfolio')).toBeInTheDocument();
  for (const picture of ['new', 'ada']) {
    rerender(icon('portfolio', `https://pictures.test/${picture}.png`));
    expect(screen.getByTestId('tabIcon.avatar')).toBeInTheDocument();
  }
});
