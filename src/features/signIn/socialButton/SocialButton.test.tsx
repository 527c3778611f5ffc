import { fireEvent, screen } from '@testing-library/react';
import { renderSettled } from '@/ui/controls/renderSettled';
import { paletteFor } from './brands';
import { SocialButton } from './SocialButton';
import { PinterestIcon } from './SocialIcons';

test('each variant has its colours; only Google keeps those of its mark', () => {
  expect(paletteFor('google', 'filled')).toEqual({ surface: '#FFFFFF', border: '#E4E4E7', label: '#18181B' });
  expect(paletteFor('x', 'filled')).toEqual({
    surface: '#000000',
    border: '#000000',
    label: '#FFFFFF',
    icon: '#FFFFFF',
  });
  expect(paletteFor('meta', 'ghost')).toEqual({
    surface: 'transparent',
    border: 'transparent',
    label: '#18181B',
  });
  expect(paletteFor('meta', 'outline').surface).toBe('#FFFFFF');
});

test('a button speaks for its brand, draws its mark in the given colours, and can be switched off', async () => {
  const onPress = jest.fn();
  const button = (disabled: boolean) => (
    <SocialButton
      provider="x"
      variant="filled"
      palette={{ label: '#123456' }}
      onPress={onPress}
      disabled={disabled}
    >
      <SocialButton.Icon />
      <SocialButton.Label />
    </SocialButton>
  );
  const view = await renderSettled(button(false));
  const control = screen.getByRole('button', { name: 'Continue with X' });
  expect(control.querySelector('path')).toHaveAttribute('fill', '#FFFFFF');
  expect(screen.getByText('Continue with X')).toHaveStyle({ color: '#123456' });
  fireEvent.click(control);
  view.rerender(button(true));
  fireEvent.click(screen.getByRole('button'));
  expect(onPress).toHaveBeenCalledTimes(1);
});

test('a mark in one colour leaves out what lies on it', async () => {
  const { container } = await renderSettled(<PinterestIcon color="#123456" />);
  expect(container.querySelector('circle')).toHaveAttribute('fill', '#123456');
  expect(container.querySelector('path')).toHaveAttribute('fill', 'none');
});
