import type { ViewStyle } from 'react-native';
import { segmentedControlStyles } from './segmentedControlStyles';

/** The stylesheet as plain values, as a phone gets them. */
jest.mock('react-native-unistyles', () => ({
  StyleSheet: {
    create: (sheet: (theme: unknown) => unknown) => sheet(jest.requireActual('@/ui/theme/theme').lightTheme),
  },
}));

const layers = segmentedControlStyles as Record<string, ViewStyle | undefined>;
const height = (...names: string[]) => Math.max(...names.map((name) => layers[name]?.elevation ?? 0));

it.each(['', 'Glass', 'Quiet', 'Switchboard'])('keeps the labels over the highlight (%s)', (look) => {
  // Android draws what is higher over what is lower, whatever their `zIndex` says.
  expect(height('segment', `segment${look}`)).toBeGreaterThanOrEqual(height('highlight', `highlight${look}`));
});
