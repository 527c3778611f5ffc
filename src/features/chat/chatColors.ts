import { useMemo } from 'react';
import { useUnistyles } from 'react-native-unistyles';
import type { Translate } from '@/ui/language';
import { getFontFamily } from '@/ui/text/typography';
import { NUVRA_TYPE_SIZE } from '@/ui/theme/tokens';
import { withAlpha } from '@/ui/theme/withAlpha';

/** The colours, measures and texts that every chat screen shares. */

export interface ChatColors {
  /** The ground of chat screens. */
  surface0: string;
  /** Raised fields. */
  surface1: string;
  /** Pressed rows and stand-ins for pictures. */
  surface2: string;
  border: string;
  text: string;
  textDim: string;
  primary: string;
  /** Text on a primary fill. */
  primaryFg: string;
  yes: string;
  no: string;
  ranked: string;
  depositor: string;
  accentPnlPos: string;
  accentPnlNeg: string;
  danger: string;
}

export interface BadgeColors {
  /** Text and icon. */
  fg: string;
  bg: string;
  border: string;
}

/** How much somebody has done here; the chat server decides. */
export type ReputationTier = 'new' | 'depositor' | 'trader' | 'ranked';

/** For stylesheets that are built once. Dark whatever the theme is; not the dark theme's own colours. */
export const chatColors: ChatColors = {
  surface0: '#000000',
  surface1: '#141414',
  surface2: '#242424',
  border: '#2A2A2A',
  text: '#FAFAFA',
  textDim: '#ADADAD',
  primary: '#FAFAFA',
  primaryFg: '#000000',
  yes: '#34D399',
  no: '#F43F5E',
  ranked: '#FACC15',
  depositor: '#38BDF8',
  accentPnlPos: '#34D399',
  accentPnlNeg: '#F43F5E',
  danger: '#F43F5E',
};

/** The theme's colours by their part in a chat. The record stays the same one until the theme changes. */
export function useChatColors(): ChatColors {
  const { colors } = useUnistyles().theme;
  return useMemo(
    () => ({
      surface0: colors.background,
      surface1: colors.surface1,
      surface2: colors.surface3,
      border: colors.border,
      text: colors.typography,
      textDim: colors.secondaryText,
      primary: colors.primary,
      primaryFg: colors.primaryContent,
      yes: colors.up,
      no: colors.down,
      ranked: colors.warning,
      depositor: colors.blue,
      accentPnlPos: colors.up,
      accentPnlNeg: colors.down,
      danger: colors.down,
    }),
    [colors],
  );
}

const tint = (color: string): BadgeColors => ({
  fg: color,
  bg: withAlpha(color, 0.1),
  border: withAlpha(color, 0.3),
});

export function getRepTierColors(
  colors: ChatColors,
  t: Translate,
): Record<ReputationTier, BadgeColors & { label: string }> {
  const { textDim, surface2, border, depositor, yes, ranked } = colors;
  return {
    new: { label: t('chat.tiers.new', 'new'), fg: textDim, bg: surface2, border },
    depositor: { label: t('chat.tiers.depositor', 'depositor'), ...tint(depositor) },
    trader: { label: t('chat.tiers.trader', 'trader'), ...tint(yes) },
    ranked: { label: t('chat.tiers.ranked', 'ranked'), ...tint(ranked) },
  };
}

export const getSideColors = ({ yes, no }: ChatColors): Record<'YES' | 'NO', BadgeColors> => ({
  YES: tint(yes),
  NO: tint(no),
});

export interface SupportTone extends BadgeColors {
  /** Text on the filled active state. */
  fgActive: string;
  bgIcon: string;
  activeBg: string;
}

/** The accent of support's screens. */
export const getSupportTone = ({ primary, primaryFg }: ChatColors): SupportTone => ({
  fg: primary,
  fgActive: primaryFg,
  bg: withAlpha(primary, 0.08),
  bgIcon: withAlpha(primary, 0.14),
  border: withAlpha(primary, 0.28),
  activeBg: primary,
});

export const sideColors = getSideColors(chatColors);

/** Side margin and greatest width of a chat's column. */
export const chatLayout = { gutter: 24, maxWidth: 560 } as const;

export const chatTypography = {
  title: {
    fontFamily: getFontFamily('deved', 'semiBold'),
    fontSize: NUVRA_TYPE_SIZE.heading,
    lineHeight: 28,
  },
  body: { fontFamily: getFontFamily(), fontSize: NUVRA_TYPE_SIZE.body, lineHeight: 24 },
  label: {
    fontFamily: getFontFamily('deved', 'medium'),
    fontSize: NUVRA_TYPE_SIZE.bodySmall,
    lineHeight: 20,
  },
  caption: { fontFamily: getFontFamily(), fontSize: NUVRA_TYPE_SIZE.caption, lineHeight: 18 },
} as const;
