import type { ViewStyle } from 'react-native';

type Sheet = Record<string, ViewStyle | undefined>;
const mockSheets: Sheet[] = [];

/** Stylesheets as plain values, as a phone gets them. */
jest.mock('react-native-unistyles', () => ({
  StyleSheet: {
    create(sheet: Sheet | ((theme: unknown, runtime: unknown) => Sheet)) {
      const { lightTheme } = jest.requireActual('@/ui/theme/theme');
      const plain = typeof sheet === 'function' ? sheet(lightTheme, { screen: {}, insets: {} }) : sheet;
      mockSheets.push(plain);
      return plain;
    },
  },
}));

it('draws the marks of the tabs over their ground', () => {
  require('./NuvraGlassTabBar');
  const bar = mockSheets.find((sheet) => 'surface' in sheet && 'track' in sheet);
  const height = (layer: string) => bar?.[layer]?.elevation ?? 0;
  expect(bar).toBeDefined();
  // Android draws what is higher over what is lower, whatever comes later.
  expect(height('surface')).toBeLessThanOrEqual(Math.min(height('track'), height('indicator')));
});
