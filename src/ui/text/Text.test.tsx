import { render, screen } from '@testing-library/react';
import type { TextProps } from 'react-native';
import { Text } from './Text';

/** As a phone draws it: with plain styles, of which the last one that names a colour decides. */
jest.mock('./inheritedColor', () => jest.requireActual('./inheritedColor.ts'));
jest.mock('react-native-unistyles', () => ({
  StyleSheet: {
    create: (sheet: (theme: unknown) => unknown) => sheet(jest.requireActual('@/ui/theme/theme').darkTheme),
  },
}));
jest.mock('react-native-web/dist/exports/Text', () => ({
  __esModule: true,
  default: ({ style, children }: TextProps) => (
    <span title={String(Object.assign({}, ...[style].flat(9)).color)}>{children}</span>
  ),
}));

it('has no colour of its own where it takes the enclosing text’s', () => {
  render(
    <Text color="error">
      Only <Text color="inherit">2 left</Text>
    </Text>,
  );
  expect(screen.getByText('Only')).toHaveAttribute('title', '#FF7A85');
  expect(screen.getByText('2 left')).toHaveAttribute('title', 'undefined');
});
