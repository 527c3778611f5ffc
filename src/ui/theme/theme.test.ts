import { UnistylesRuntime } from 'react-native-unistyles';
import { setString } from '@/platform/storage';
import { getOnboardingColors, UndertowPalettes } from './onboardingColors';
import { applyThemePreference, getStoredThemePreference, setStoredThemePreference } from './preference';
import { darkTheme, getBlurTint, isDarkTheme, lightTheme } from './theme';
import { withAlpha } from './withAlpha';

describe('themes', () => {
  it('knows a dark ground', () => {
    const dark = (background: string) => isDarkTheme({ colors: { background } });
    expect([lightTheme, darkTheme].map(getBlurTint)).toEqual(['light', 'dark']);
    expect(['#595959', ' #141414 ', '#5A5A5A', '#111', '#14141480', 'rgba(0,0,0,1)'].map(dark)).toEqual([
      true,
      true,
      false,
      false,
      false,
      false,
    ]);
  });
});

it('mixes the onboarding palettes', () => {
  expect([true, false].map((isDark) => getOnboardingColors(isDark).headlineAccent)).toEqual([
    '#C5F66F',
    '#46651F',
  ]);
  expect(UndertowPalettes.crypto).toMatchObject({
    skyRule: 'rgba(220,210,255,0.5)',
    liquidSupporting: 'rgba(27,20,80,0.74)',
  });
});

/** How well two opaque colours stand apart, from 1 to 21. Texts need 4.5. */
function getContrast(...colors: [string, string]): number {
  const [low = 0, high = 0] = colors
    .map((color) => {
      const [red = 0, green = 0, blue = 0] = [1, 3, 5]
        .map((start) => Number.parseInt(color.slice(start, start + 2), 16) / 255)
        .map((channel) => (channel <= 0.04045 ? channel / 12.92 : ((channel + 0.055) / 1.055) ** 2.4));
      return 0.2126 * red + 0.7152 * green + 0.0722 * blue;
    })
    .sort((a, b) => a - b);
  return (high + 0.05) / (low + 0.05);
}

test.each([lightTheme, darkTheme])('the buttons that buy Yes and No can be read', ({ colors }) => {
  const { predictionYes, successSoft, predictionNo, dangerSoft, secondaryText } = colors;
  for (const [ground, ink] of [
    [successSoft, predictionYes],
    [dangerSoft, predictionNo],
  ] as const) {
    expect(getContrast(ground, ink)).toBeGreaterThanOrEqual(4.5);
    expect(getContrast(ground, secondaryText)).toBeGreaterThanOrEqual(4.5);
  }
});

describe('withAlpha', () => {
  it.each([
    ['#FFF', 0.5, 'rgba(255,255,255,0.5)'],
    ['#34305A', 0, 'rgba(52,48,90,0)'],
    ['#34305A00', 1, 'rgba(52,48,90,1)'],
    ['rgb(1, 2, 3)', 0.25, 'rgba(1,2,3,0.25)'],
    [lightTheme.colors.border, 0.4, 'rgba(0,0,0,0.4)'],
    [darkTheme.colors.glassSurface, 2, 'rgba(28,28,28,1)'],
    ['var(--colors-border)', 0.4, 'rgb(from var(--colors-border) r g b / 0.4)'],
    ['inherit', 0.4, 'inherit'],
  ])('%s at %s is %s', (color, alpha, expected) => {
    expect(withAlpha(color, alpha)).toBe(expected);
  });
});

describe('theme preference', () => {
  afterEach(() => applyThemePreference('system'));

  it('reads anything but an exact choice as the system', () => {
    expect(getStoredThemePreference()).toBe('system');
    setString('app_theme_preference', 'Dark');
    expect(getStoredThemePreference()).toBe('system');
    setStoredThemePreference('dark');
    expect(getStoredThemePreference()).toBe('dark');
  });

  it('forces a theme and gives it back to the device', () => {
    applyThemePreference('dark');
    expect(UnistylesRuntime.themeName).toBe('dark');
    expect(document.documentElement).toHaveClass('dark');
    applyThemePreference('light');
    expect(UnistylesRuntime.themeName).toBe('light');
    expect(document.documentElement).not.toHaveClass('dark');
    applyThemePreference('system');
    expect(UnistylesRuntime.hasAdaptiveThemes).toBe(true);
    expect(document.documentElement).not.toHaveClass('light');
  });
});
