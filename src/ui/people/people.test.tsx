import { fireEvent, screen } from '@testing-library/react';
import { renderSettled } from '@/ui/controls/renderSettled';
import { buildMesh, getAvatarInitials } from './avatarMesh';
import { PersonRow } from './PersonRow';

test('a token always has the same colours', () => {
  expect(buildMesh('abc', 32)).toEqual({
    fill: '#824556',
    layers: [
      'linear-gradient(145deg, rgba(255,255,255,0.16) 0%, transparent 55%)',
      'radial-gradient(circle at 76% 80%, #27366B 0%, transparent 85%)',
      'linear-gradient(251deg, #824556 0%, #27366B 100%)',
    ],
  });
  expect(buildMesh('', 32, { palette: [] }).fill).toBe('#664082');
  // The published FNV-1a hash of "foobar" is 0xbf9cf968: its top bit is set.
  expect(buildMesh('foobar', 32, { palette: ['red'], sheen: false }).layers).toEqual([
    `radial-gradient(circle at ${15 + (0xbf9cf968 % 70)}% ${15 + (0xbf9cf9 % 70)}%, red 0%, transparent 85%)`,
    `linear-gradient(${0xbf9cf968 % 360}deg, red 0%, red 100%)`,
  ]);
});

test.each([
  ['@kiwi', 'KI'],
  [' green  blue red ', 'GR'],
  ['x', 'X'],
  ['🦊fox', '🦊F'],
  ['0x12ab…34cd', '0X'],
  ['  ', '?'],
  ['@', '?'],
])('the initials of "%s" are %s', (name, initials) => {
  expect(getAvatarInitials(name)).toBe(initials);
});

test('a row is a button only with a tap, and without one is neither disabled nor dimmed', async () => {
  const onPress = jest.fn();
  await renderSettled(
    <>
      <PersonRow name="Kiwi" rank={0} amount="$5.00" imageUrl="" testID="plain" />
      <PersonRow
        name="Fig"
        detail="Sold No"
        meta="3m ago"
        imageUrl="https://a.example/f.png"
        onPress={onPress}
        testID="tap"
      />
    </>,
  );
  const plain = screen.getByLabelText('#0, Kiwi, $5.00');
  expect([plain.getAttribute('aria-disabled'), plain.style.opacity]).toEqual([null, '']);
  expect(screen.getByTestId('plain.rank').textContent).toBe('0');
  expect(screen.queryByTestId('plain.image')).toBeNull();
  expect(screen.getByTestId('tap.image')).toBeTruthy();

  const button = screen.getByRole('button');
  expect(button.getAttribute('aria-label')).toBe('Fig, Sold No, 3m ago');
  fireEvent.click(button);
  expect(onPress).toHaveBeenCalledTimes(1);
});
