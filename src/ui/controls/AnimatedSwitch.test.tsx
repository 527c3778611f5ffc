import { act, fireEvent, screen } from '@testing-library/react';
import { AnimatedSwitch } from './AnimatedSwitch';
import { renderSettled } from './renderSettled';
import { switchIconStyle } from './switchIconStyle';

describe('AnimatedSwitch', () => {
  it('asks for the opposite of its value, by press and by the space key', async () => {
    const onValueChange = jest.fn();
    await renderSettled(<AnimatedSwitch accessibilityLabel="Alerts" value onValueChange={onValueChange} />);
    const control = screen.getByRole('switch', { name: 'Alerts' });
    expect(control).toHaveAttribute('aria-checked', 'true');
    fireEvent.click(control);
    fireEvent.keyDown(control, { key: ' ' });
    expect(onValueChange.mock.calls).toEqual([[false], [false]]);
  });

  it('refuses touches while disabled', async () => {
    const onValueChange = jest.fn();
    await renderSettled(
      <AnimatedSwitch accessibilityLabel="Alerts" value={false} disabled onValueChange={onValueChange} />,
    );
    fireEvent.click(screen.getByRole('switch'));
    expect(onValueChange).not.toHaveBeenCalled();
  });

  it('comes back when its value is taken back before it has moved', async () => {
    const { rerender } = await renderSettled(<AnimatedSwitch value={false} testID="switch" />);
    rerender(<AnimatedSwitch value testID="switch" />);
    rerender(<AnimatedSwitch value={false} testID="switch" />);
    await act(() => new Promise((resolve) => setTimeout(resolve, 900)));
    const thumb = screen.getByTestId('switch').firstElementChild?.firstElementChild;
    expect(thumb).toHaveStyle({ transform: 'translateX(0px)' });
  });

  it('is silent without a label: the row around it speaks', async () => {
    await renderSettled(<AnimatedSwitch value testID="switch" onValueChange={jest.fn()} />);
    expect(screen.queryByRole('switch')).toBeNull();
    expect(screen.getByTestId('switch')).toHaveAttribute('tabindex', '-1');
  });
});

describe('icons halfway through a change', () => {
  it.each([
    ['track', 'fade', { opacity: 0.5 }],
    ['track', 'rotate', { opacity: 0.5, transform: [{ rotate: '180deg' }] }],
    ['track', 'scale', { opacity: 0.5, transform: [{ scale: 0.5 }] }],
    ['track', 'bounce', { opacity: 0.5, transform: [{ scale: 0.6 }] }],
    ['thumb', 'rotate', { opacity: 0.5, transform: [{ rotate: '45deg' }] }],
    ['thumb', 'scale', { opacity: 0.5, transform: [{ scale: 0.75 }] }],
    ['thumb', 'bounce', { opacity: 0.5, transform: [{ scale: 1.2 }] }],
  ] as const)('%s, %s', (place, animation, style) => {
    expect(switchIconStyle(place, animation, 0.5, 1.2)).toEqual(style);
  });
});
