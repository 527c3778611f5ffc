import { fireEvent, screen } from '@testing-library/react';
import { darkTheme, lightTheme } from '@/ui/theme/theme';
import { Button } from './Button';
import {
  type ButtonVariant,
  getButtonColors,
  getButtonGradientColors,
  getButtonTextStyle,
} from './buttonStyles';
import { renderSettled } from './renderSettled';

describe('colours', () => {
  const { surface, text, accent, trade } = lightTheme.semanticColors;
  const soft = lightTheme.colors;
  it.each<[ButtonVariant, { tinted?: boolean; disabled?: boolean }, string, string]>([
    ['primary', {}, accent.action, accent.onAction],
    ['success', {}, trade.buy, accent.onAction],
    ['danger', {}, trade.sell, accent.onAction],
    ['danger', { tinted: true }, soft.dangerSoft, trade.sell],
    ['success', { tinted: true }, soft.successSoft, trade.buy],
    ['secondary', {}, surface.interactive, text.primary],
    ['secondary', { tinted: true }, surface.selected, accent.action],
    ['ghost', {}, 'transparent', text.primary],
    ['ghost', { tinted: true }, surface.selected, accent.action],
    ['ghost', { disabled: true }, surface.selected, text.secondary],
    ['outcome', {}, surface.selected, accent.action],
    ['text', { disabled: true }, 'transparent', text.secondary],
    ['quote', { disabled: true }, surface.group, text.secondary],
    ['danger', { disabled: true, tinted: true }, surface.selected, text.secondary],
    ['unheard-of' as ButtonVariant, {}, accent.action, accent.onAction],
  ])('%s %o', (variant, options, background, foreground) => {
    expect(getButtonColors(variant, lightTheme, options)).toEqual({ background, foreground });
  });

  it('fills with one colour and sets the label in the size of the row', () => {
    expect(getButtonGradientColors('danger', darkTheme, false, true)).toEqual(['#301C29', '#301C29']);
    expect(getButtonTextStyle('success', 'extrasmall', darkTheme, true)).toEqual([
      { color: '#20C997', fontFamily: 'Deved-SemiBold', fontSize: 13 },
    ]);
  });
});

describe('Button', () => {
  const label = 'Buy Yes';

  it('is a labelled primary button that reports its press', async () => {
    const onPress = jest.fn();
    await renderSettled(<Button onPress={onPress}>{label}</Button>);
    const button = screen.getByRole('button', { name: label });
    fireEvent.click(button);
    expect(onPress).toHaveBeenCalledTimes(1);
    expect(screen.getByText(label)).toHaveStyle({ color: 'rgb(255, 255, 255)' });
  });

  it.each([
    ['disabled', { disabled: true }, null],
    ['busy', { loading: true }, 'true'],
  ])('takes no press while %s and says so', async (_state, props, busy) => {
    const onPress = jest.fn();
    const onPressIn = jest.fn();
    await renderSettled(
      <Button {...props} onPress={onPress} onPressIn={onPressIn}>
        {label}
      </Button>,
    );
    const button = screen.getByRole('button', { name: label });
    fireEvent.mouseDown(button);
    fireEvent.click(button);
    expect(onPress).not.toHaveBeenCalled();
    expect(onPressIn).not.toHaveBeenCalled();
    expect(button).toHaveAttribute('aria-disabled', 'true');
    if (busy) expect(button).toHaveAttribute('aria-busy', busy);
  });

  it('takes a colour for its label while enabled', async () => {
    const { rerender } = await renderSettled(<Button textColor="#ff0000">{label}</Button>);
    expect(screen.getByText(label)).toHaveStyle({ color: 'rgb(255, 0, 0)' });
    rerender(
      <Button textColor="#ff0000" disabled>
        {label}
      </Button>,
    );
    expect(screen.getByText(label)).not.toHaveStyle({ color: 'rgb(255, 0, 0)' });
  });

  it('is spoken by its label when it only has an icon', async () => {
    await renderSettled(<Button leftIcon={{ name: 'share-outline' }} accessibilityLabel="Share" />);
    expect(screen.getByRole('button', { name: 'Share' })).toBeVisible();
  });
});
