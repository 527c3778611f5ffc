/** The colours of the screens before the app itself, on a dark ground. They are the brand's, not the theme's. */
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
};

export type OnboardingPalette = typeof OnboardingColors & { headlineAccent: string };

export function getOnboardingColors(isDark: boolean): OnboardingPalette {
  if (isDark) return { ...OnboardingColors, headlineAccent: OnboardingColors.lime };
  return {
    ...OnboardingColors,
    canvas: '#F8F9F4',
    atmosphere: '#DFE5CE',
    atmosphereClear: '#DFE5CE00',
    text: '#20251B',
    supporting: '#59614F',
    control: '#E8ECDF',
    separator: '#CCD3C0',
    onAction: '#FAFAF5',
    action: '#20251B',
    headlineAccent: '#46651F',
  };
}
