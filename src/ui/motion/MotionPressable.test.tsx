import { act, fireEvent, render, screen } from '@testing-library/react';
import { AccessibilityInfo } from 'react-native';
import { renderSettled } from '@/ui/controls/renderSettled';
import { MotionMeter } from './MotionDetails';
import { MotionPressable } from './MotionPressable';
import { type PressFeedback, type PressTone, resolveMotionPressableFeedback } from './pressLevels';

describe('press feedback', () => {
  it.each<[{ feedback?: PressFeedback; tone?: PressTone; reducedMotion?: boolean }, string, number, number]>([
    [{}, 'control', 0.975, 0.92],
    [{ tone: 'quiet' }, 'compact', 0.985, 0.92],
    [{ tone: 'lift' }, 'card', 0.975, 0.92],
    [{ tone: 'quiet', feedback: 'row' }, 'row', 1, 0.92],
    [{ feedback: 'none' }, 'none', 1, 1],
    [{ feedback: 'control', reducedMotion: true }, 'control', 1, 0.92],
  ])('%o', ({ reducedMotion = false, ...given }, feedback, pressedScale, pressedOpacity) => {
    expect(resolveMotionPressableFeedback({ ...given, reducedMotion })).toEqual({
      feedback,
      pressedScale,
      pressedOpacity,
    });
  });
});

describe('MotionPressable', () => {
  const card = () => screen.getByTestId('card');
  const pressFor = async (milliseconds: number) => {
    fireEvent.mouseDown(card());
    await act(() => new Promise((resolve) => setTimeout(resolve, milliseconds)));
  };

  it('shrinks and dims under a finger, whatever its style says about opacity', async () => {
    await renderSettled(<MotionPressable testID="card" style={{ opacity: 0.3 }} />);
    expect(card()).toHaveStyle({ opacity: '1' });
    await pressFor(250);
    expect(card()).toHaveStyle({ opacity: '0.92', transform: 'scale(0.975)' });
    fireEvent.mouseUp(card());
    await act(() => new Promise((resolve) => setTimeout(resolve, 250)));
    expect(card().style).toMatchObject({ opacity: '', transform: '' });
  });

  it('only dims when the device asks for less motion', async () => {
    const asked = jest.spyOn(AccessibilityInfo, 'isReduceMotionEnabled').mockResolvedValue(true);
    await renderSettled(<MotionPressable testID="card" />);
    await pressFor(250);
    expect(card()).toHaveStyle({ opacity: '0.92', transform: 'scale(1)' });
    asked.mockRestore();
  });

  it('is faint, still and silent while disabled, and keeps the rest of its state', async () => {
    const onPress = jest.fn();
    await renderSettled(
      <MotionPressable
        testID="card"
        disabled
        accessibilityRole="tab"
        accessibilityState={{ selected: true }}
        onPress={onPress}
      />,
    );
    fireEvent.click(card());
    expect(onPress).not.toHaveBeenCalled();
    expect(card()).toHaveStyle({ opacity: '0.5' });
    expect(card()).toHaveAttribute('aria-disabled', 'true');
    expect(card()).toHaveAttribute('aria-selected', 'true');
  });
});

it('says as a button whether it is chosen, and its value', async () => {
  await renderSettled(
    <MotionPressable
      accessibilityRole="button"
      accessibilityLabel="Order type"
      accessibilityState={{ selected: true }}
      accessibilityValue={{ text: 'Limit' }}
    />,
  );
  const button = screen.getByRole('button', { name: 'Order type, Limit', pressed: true });
  expect(button).not.toHaveAttribute('aria-selected');
});

it.each([
  [1.7, '100'],
  [-0.2, '0'],
  [Number.NaN, '0'],
  [0.333, '33'],
])('a meter at %p reports %s', (progress, now) => {
  render(<MotionMeter progress={progress} />);
  expect(screen.getByRole('progressbar')).toHaveAttribute('aria-valuenow', now);
});
