export type SocialProviderKey = 'google' | 'x' | 'github' | 'apple' | 'pinterest' | 'tiktok' | 'meta';
export type SocialButtonVariant = 'outline' | 'filled' | 'ghost';

export interface Brand {
  label: string;
  color: string;
  /** Text and icon on the brand's colour. */
  onColor: string;
}

/** The brands' own colours; no theme changes them. */
export const BRANDS: Record<SocialProviderKey, Brand> = {
  google: { label: 'Continue with Google', color: '#FFFFFF', onColor: '#18181B' },
  x: { label: 'Continue with X', color: '#000000', onColor: '#FFFFFF' },
  github: { label: 'Continue with GitHub', color: '#181717', onColor: '#FFFFFF' },
  apple: { label: 'Continue with Apple', color: '#000000', onColor: '#FFFFFF' },
  pinterest: { label: 'Continue with Pinterest', color: '#E60023', onColor: '#FFFFFF' },
  tiktok: { label: 'Continue with TikTok', color: '#000000', onColor: '#FFFFFF' },
  meta: { label: 'Continue with Meta', color: '#0081FB', onColor: '#FFFFFF' },
};

export interface SocialPalette {
  surface: string;
  border: string;
  label: string;
  /** Without one the mark keeps its own colours. */
  icon?: string;
}

const NEUTRAL_BORDER = '#E4E4E7';
const DARK_LABEL = '#18181B';

export function paletteFor(provider: SocialProviderKey, variant: SocialButtonVariant): SocialPalette {
  if (variant === 'ghost') return { surface: 'transparent', border: 'transparent', label: DARK_LABEL };
  if (variant === 'outline') return { surface: '#FFFFFF', border: NEUTRAL_BORDER, label: DARK_LABEL };
  const { color, onColor } = BRANDS[provider];
  const filled = { surface: color, border: color, label: onColor };
  return provider === 'google' ? { ...filled, border: NEUTRAL_BORDER } : { ...filled, icon: onColor };
}
