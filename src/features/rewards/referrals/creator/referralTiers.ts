/** Of the referral programme. The season's tiers are others. */
export const REFERRAL_TIERS = {
  bronze: { background: 'rgba(255, 230, 183, 0.14)', icon: '#FFE6B7' },
  silver: { background: 'rgba(210, 234, 255, 0.14)', icon: '#D6ECFF' },
  gold: { background: 'rgba(255, 215, 125, 0.16)', icon: '#FFD978' },
  diamond: { background: 'rgba(154, 219, 255, 0.16)', icon: '#C7EDFF' },
  apex: { background: 'rgba(171, 143, 255, 0.18)', icon: '#DED2FF' },
} as const;

export type ReferralTier = keyof typeof REFERRAL_TIERS;

/** The tier by its name, as the backend writes it: "Silver". One that is unknown counts as the first. */
export function toReferralTier(name: string): ReferralTier {
  const key = name.trim().toLowerCase();
  return Object.hasOwn(REFERRAL_TIERS, key) ? (key as ReferralTier) : 'bronze';
}

/** These glyphs are made for a dark ground; on a light one they are drawn in a deep shade of the same hue. */
const ON_LIGHT: Readonly<Record<string, string>> = {
  '#BFDBFE': '#1D4ED8',
  '#FF9A62': '#C2410C',
  '#D9F99D': '#4D7C0F',
  '#86EFAC': '#15803D',
  '#F9A8D4': '#BE185D',
  '#FDBA74': '#B45309',
  '#67E8F9': '#0E7490',
  '#FFE6B7': '#92600A',
  '#D6ECFF': '#3F6B8F',
  '#FFD978': '#946200',
  '#C7EDFF': '#0369A1',
  '#DED2FF': '#6D28D9',
};

export const getGlyphColor = (color: string, isDark: boolean): string =>
  isDark ? color : (ON_LIGHT[color] ?? color);
