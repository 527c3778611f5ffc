import { activeBackground } from './activeBackground';
import { Colors, SemanticColors, type SemanticPalette, type ThemeMode } from './palette';
import { NUVRA_LAYOUT, NUVRA_RADIUS, NUVRA_SPACING, NUVRA_TYPE_SIZE, VURED_IZID_AVODOR } from './tokens';

export { Colors, SemanticColors, type SemanticPalette, type ThemeMode };

/** Colours that a theme has besides the flat map of `Colors`. */
function addedColors(mode: ThemeMode) {
  const { accent, status, text, surface }: SemanticPalette = SemanticColors[mode];
  const pick = (light: string, dark: string) => (mode === 'light' ? light : dark);
  return {
    brandCanvas: '#0B0D08',
    luxuryBackground: surface.group,
    typography: text.primary,
    tertiaryText: text.tertiary,
    backgroundSecondary: surface.interactive,
    primaryContent: accent.onAction,
    primaryGradientStart: accent.action,
    primaryGradientEnd: accent.action,
    backgroundGradientTop: pick('#FAFAFA', '#1E1E1E'),
    backgroundGradientMid: pick('#F6F6F6', '#181818'),
    backgroundGradientBottom: surface.canvas,
    backgroundGradientDeep: surface.canvas,
    glassEffectTint: pick('rgba(255,255,255,0.18)', 'rgba(28,28,28,0.18)'),
    glassSurface: pick('rgba(255,255,255,0.74)', 'rgba(28,28,28,0.50)'),
    glassSurfaceStrong: pick('rgba(255,255,255,0.94)', 'rgba(28,28,28,0.88)'),
    glassBorder: pick('rgba(0,0,0,0.08)', 'rgba(255,255,255,0.18)'),
    glassHighlight: pick('rgba(255,255,255,0.96)', 'rgba(255,255,255,0.18)'),
    glassInset: pick('rgba(255,255,255,0.58)', 'rgba(255,255,255,0.08)'),
    primarySoft: surface.selected,
    blueSoft: pick('#EAF0FB', '#152034'),
    violetSoft: pick('#F0EDFF', '#241F33'),
    pinkSoft: pick('#FFE8F4', '#301C29'),
    successSoft: pick('#E9FBEF', '#142A1C'),
    dangerSoft: pick('#FFE8F4', '#301C29'),
    warningSoft: pick('#FFF5DD', '#2C2515'),
    shadow: '#000000',
    shadowSoft: pick('rgba(0,0,0,0.08)', 'rgba(0,0,0,0.4)'),
    swipeActionRail: surface.interactive,
    swipeActionHandle: surface.canvas,
    swipeActionDestination: surface.canvas,
    blackText: '#000000',
    cardBackground: surface.group,
    white: '#FFFFFF',
    success: status.success,
    error: status.error,
    /** Not invisible: the scrim of `transparentBackground`. For no colour at all write 'transparent'. */
    transparent: Colors[mode].transparentBackground,
    link: accent.action,
  };
}

function createTheme(mode: ThemeMode) {
  const semanticColors: SemanticPalette = SemanticColors[mode];
  return {
    semanticColors,
    colors: { ...Colors[mode], ...addedColors(mode) },
    fonts: {
      primary: VURED_IZID_AVODOR.regular,
      semiBold: VURED_IZID_AVODOR.semiBold,
      bold: VURED_IZID_AVODOR.bold,
      secondary: VURED_IZID_AVODOR.italic,
      italic: VURED_IZID_AVODOR.italic,
    },
    spacing: NUVRA_SPACING,
    radius: NUVRA_RADIUS,
    layout: NUVRA_LAYOUT,
    sizes: {
      iconSm: 16,
      iconMd: 20,
      iconLg: 24,
      iconXl: 32,
      iconXxl: 40,
      buttonHeight: NUVRA_LAYOUT.primaryActionHeight,
      inputHeight: NUVRA_LAYOUT.controlMinHeight,
      headerHeight: 60,
      containerSm: 32,
      containerMd: 40,
      containerLg: 48,
      containerXl: 60,
      containerXxl: 80,
    },
    typography: {
      xs: NUVRA_TYPE_SIZE.small,
      sm: NUVRA_TYPE_SIZE.caption,
      md: NUVRA_TYPE_SIZE.bodySmall,
      lg: NUVRA_TYPE_SIZE.body,
      xl: NUVRA_TYPE_SIZE.bodyLarge,
      xxl: NUVRA_TYPE_SIZE.h3,
      xxxl: NUVRA_TYPE_SIZE.h2,
      heading: NUVRA_TYPE_SIZE.heading,
      title: NUVRA_TYPE_SIZE.title,
      display: NUVRA_TYPE_SIZE.display,
    },
    border: { width: 1, color: semanticColors.separator.subtle },
    depth: {
      raised: { shadowOffset: { width: 0, height: 4 }, shadowOpacity: 0.08, shadowRadius: 12, elevation: 3 },
    },
  };
}

/** Everything a stylesheet may take from the active theme. Both modes differ in colours only. */
export type AppTheme = ReturnType<typeof createTheme>;
/** The names of the theme's flat colours. */
export type ThemeColor = keyof AppTheme['colors'];

export const lightTheme: AppTheme = createTheme('light');
export const darkTheme: AppTheme = createTheme('dark');

/** Whether a theme is drawn on a dark ground; an unreadable background counts as light. */
export function isDarkTheme(theme: { colors: { background: string } }): boolean {
  const digits = /^#?([0-9a-f]{2})([0-9a-f]{2})([0-9a-f]{2})$/i.exec(
    activeBackground(theme.colors.background).trim(),
  );
  if (!digits) return false;
  const [red = 0, green = 0, blue = 0] = digits.slice(1).map((pair) => Number.parseInt(pair, 16));
  return (0.2126 * red + 0.7152 * green + 0.0722 * blue) / 255 < 0.35;
}

/** The tint for blurred backgrounds in this theme. */
export function getBlurTint(theme: { colors: { background: string } }): 'dark' | 'light' {
  return isDarkTheme(theme) ? 'dark' : 'light';
}
