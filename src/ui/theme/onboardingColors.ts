import { withAlpha } from './withAlpha';

/** The palette of the onboarding screens on a dark ground. */
export const OnboardingColors = {
  canvas: '#10111B',
  atmosphere: '#34305A',
  atmosphereClear: '#34305A00',
  text: '#FAFAF5',
  supporting: '#BBBACB',
  lime: '#C5F66F',
  lavender: '#C6B7F5',
  coral: '#FFA98B',
  ink: '#20251B',
  inkSecondary: '#475333',
  yes: '#21572B',
  no: '#7B2856',
  control: '#242532',
  separator: '#41424F',
  ticketSeparator: 'rgba(32,37,27,0.18)',
  onAction: '#111111',
  action: '#FAFAF5',
} as const;

type OnboardingPalette = Record<keyof typeof OnboardingColors | 'headlineAccent', string>;

/** The onboarding palette for a dark or a light screen. */
export function getOnboardingColors(isDark: boolean): OnboardingPalette {
  if (isDark) return { ...OnboardingColors, headlineAccent: OnboardingColors.lime };
  return {
    ...OnboardingColors,
    canvas: '#F8F9F4',
    atmosphere: '#DFE5CE',
    atmosphereClear: '#DFE5CE00',
    text: '#20251B',
    supporting: '#59614F',
    headlineAccent: '#46651F',
    control: '#E8ECDF',
    separator: '#CCD3C0',
    action: '#20251B',
    onAction: '#FAFAF5',
  };
}

/** A sky above and a liquid below, each with its inks. */
function tonalPalette(
  skyTop: string,
  skyBottom: string,
  skyInk: string,
  liquidBottom: string,
  liquidInk: string,
) {
  return {
    skyTop,
    skyBottom,
    skyText: '#FAFAF5',
    skySupporting: 'rgba(250,250,245,0.8)',
    skyInk,
    skyRule: withAlpha(skyInk, 0.5),
    liquidTop: skyInk,
    liquidBottom,
    liquidInk,
    liquidSupporting: withAlpha(liquidInk, 0.74),
    liquidRule: withAlpha(liquidInk, 0.42),
    chip: skyTop,
    chipText: skyInk,
  };
}

/** One palette for each topic that onboarding offers. */
export const UndertowPalettes = {
  crypto: tonalPalette('#140F36', '#221A5A', '#DCD2FF', '#B4A3F5', '#1B1450'),
  tech: tonalPalette('#05232A', '#0A3A43', '#B4F5E6', '#6ED8C3', '#062E35'),
  sports: tonalPalette('#0A1838', '#11295E', '#C4DEFF', '#8BB8FF', '#0C1F4A'),
  culture: tonalPalette('#260B21', '#3E1437', '#FFD9C6', '#FFA98B', '#3A1030'),
  economy: tonalPalette('#0C1C12', '#15301E', '#DDFA9E', '#B2E466', '#132A12'),
} as const;

export type UndertowTopic = keyof typeof UndertowPalettes;
export type UndertowPalette = (typeof UndertowPalettes)[UndertowTopic];

/** The surface of the liquid. */
export const UndertowSurface = {
  meniscus: 'rgba(255,255,255,0.55)',
  halo: 'rgba(255,255,255,0.18)',
  ring: '#FFFFFF',
} as const;
