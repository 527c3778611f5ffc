import { UnistylesRuntime } from 'react-native-unistyles';
import { insertStylesOneByOne, keepStylesForReturn, measureWindowOnce } from './insertedStyles';
import { keepChangesWhileReading } from './mediaQueries';
import type { AppTheme, ThemeMode } from './theme';

/** The app and what the browser draws for it (scroll bars, form fields) follow the device's scheme. */
export function followDeviceScheme(): void {
  const root = document.documentElement;
  root.style.colorScheme = 'light dark';
  UnistylesRuntime.setAdaptiveThemes(true);
  // The style runtime leaves the class of a forced theme behind, which would win over the device's scheme.
  root.classList.remove('light', 'dark');
}

/** The app and what the browser draws for it show one theme, whatever the device's scheme is. */
export function forceScheme(mode: ThemeMode): void {
  document.documentElement.style.colorScheme = mode;
  UnistylesRuntime.setAdaptiveThemes(false);
  // The style runtime remembers the theme it started with, not the one it adapted to. Setting the remembered one
  // would tell nobody, so it is told the other one first; both happen before the next frame.
  if (UnistylesRuntime.themeName === mode) UnistylesRuntime.setTheme(mode === 'light' ? 'dark' : 'light');
  UnistylesRuntime.setTheme(mode);
}

/**
 * In the browser, stylesheets get the themes' colours as CSS variables. A colour that is the same in both themes
 * needs none: as itself it can also be mixed with an opacity, which shadows do.
 */
export function prepareStylesheetThemes(themes: Record<ThemeMode, AppTheme>): void {
  keepChangesWhileReading();
  insertStylesOneByOne();
  keepStylesForReturn();
  measureWindowOnce();
  // Every weight has a face of its own; the browser must not thicken or slant letters by itself.
  document.documentElement.style.setProperty('font-synthesis', 'none');
  const same = Object.entries(themes.light.colors).filter(
    ([name, color]) => themes.dark.colors[name as keyof AppTheme['colors']] === color,
  );
  for (const mode of ['light', 'dark'] as const) {
    const forStylesheets = stylesheetTheme(mode);
    if (forStylesheets) Object.assign(forStylesheets.colors, Object.fromEntries(same));
  }
}

function stylesheetTheme(mode: ThemeMode): AppTheme | undefined {
  // The browser's style runtime takes a second argument, which its shared type leaves out.
  const getTheme: (mode: ThemeMode, asVariables: boolean) => AppTheme | undefined = UnistylesRuntime.getTheme;
  return getTheme(mode, true);
}
