import { useUnistyles } from 'react-native-unistyles';
import { SemanticColors, type ThemeMode } from '@/ui/theme/palette';

/** A chart's colours as plain values: a canvas can't read a stylesheet's variables. */
function createPalette(mode: ThemeMode) {
  const { accent, finance, text, surface, separator } = SemanticColors[mode];
  const background: string = surface.canvas;
  const channel = (at: number) => Number.parseInt(background.slice(at, at + 2), 16);
  return {
    line: accent.action as string,
    up: finance.up as string,
    down: finance.down as string,
    bgRgb: [channel(1), channel(3), channel(5)] as readonly [number, number, number],
    badgeOuterBg: background,
    grid: separator.subtle as string,
    label: text.tertiary as string,
    crosshairLine: separator.strong as string,
    tooltipBg: (mode === 'dark' ? surface.interactive : surface.group) as string,
    tooltipText: text.primary as string,
    tooltipLabel: text.secondary as string,
    tooltipBorder: separator.subtle as string,
  };
}

export type ChartPalette = ReturnType<typeof createPalette>;

const palettes = { light: createPalette('light'), dark: createPalette('dark') };

export function useChartPalette(theme: ThemeMode | undefined): ChartPalette {
  const { rt } = useUnistyles();
  return palettes[theme ?? (rt.themeName === 'dark' ? 'dark' : 'light')];
}

export function isLight([red, green, blue]: readonly [number, number, number]): boolean {
  return (0.299 * red + 0.587 * green + 0.114 * blue) / 255 > 0.5;
}
