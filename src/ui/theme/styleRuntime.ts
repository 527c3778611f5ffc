import { Appearance } from 'react-native';
import { UnistylesRuntime } from 'react-native-unistyles';
import type { AppTheme, ThemeMode } from './theme';

/** The app and what the system draws for it (dialogs, pickers, keyboards) follow the device's scheme. */
export function followDeviceScheme(): void {
  Appearance.setColorScheme('auto');
  UnistylesRuntime.setAdaptiveThemes(true);
}

/** The app and what the system draws for it show one theme, whatever the device's scheme is. */
export function forceScheme(mode: ThemeMode): void {
  Appearance.setColorScheme(mode);
  UnistylesRuntime.setAdaptiveThemes(false);
  UnistylesRuntime.setTheme(mode);
}

/** Called once after the themes are registered; only the browser has something to prepare. */
export function prepareStylesheetThemes(_themes: Record<ThemeMode, AppTheme>): void {}
