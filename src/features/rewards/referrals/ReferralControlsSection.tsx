/*
 * Draws a person's referral tier as a bar and, below it, a wrapping grid of buttons. The tier
 * selects the bar's colours and label from shared tables, while the handlers pass through
 * `buildReferralControlActions`, which supplies each button's key, label, icon and press action.
 * Nothing is kept in state here: the parent's props decide all that is shown.
 */
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { useTranslation } from '@/ui/language';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';
import { isDarkTheme } from '@/ui/theme/theme';
import { InviteTickerBadge } from './creator/InviteTickerBadge';
import {
  buildReferralControlActions,
  type ReferralControlAction,
  type ReferralControlHandlers,
} from './creator/referralControlActions';
import { getReferralTierLabel } from './creator/referralTexts';
import { getGlyphColor, REFERRAL_TIERS, type ReferralTier } from './creator/referralTiers';

/**
 * Extends the handlers, so the parent passes them as plain props beside the tier and the badge
 * text.
 */
interface ReferralControlsSectionProps extends ReferralControlHandlers {
  tier: ReferralTier;
  /** On the button that invites. */
  inviteBadgeText: string;
}

/** Where somebody stands in the referral programme, and all that they can do there. */
export function ReferralControlsSection({
  tier,
  inviteBadgeText,
  ...handlers
}: ReferralControlsSectionProps) {
  // The rest properties hold the handlers alone, since `tier` and `inviteBadgeText` were taken out
  // first. For actions other than 'invite' the child is false, which React draws as nothing.
  return (
    <View style={styles.section}>
      <HeroBar tier={tier} />
      <View style={[styles.panel, styles.grid]}>
        {buildReferralControlActions(handlers).map((action) => (
          <ControlAction key={action.key} action={action}>
            {action.key === 'invite' && <InviteTickerBadge text={inviteBadgeText} />}
          </ControlAction>
        ))}
      </View>
    </View>
  );
}

/**
 * The caption takes the width that the ribbon and the label leave, and is cut to one line when
 * that is too little.
 */
function HeroBar({ tier }: { tier: ReferralTier }) {
  const { t } = useTranslation();
  const { theme } = useUnistyles();
  // The background applies as it stands, but the icon's colour goes through `getGlyphColor` with
  // the theme's darkness, as do the colours of the buttons below.
  const { background, icon } = REFERRAL_TIERS[tier];
  return (
    <View style={[styles.panel, styles.hero]} testID="referrals.tier">
      <View style={[styles.tier, { backgroundColor: background }]}>
        <NativeIcon name="ribbon" size={18} color={getGlyphColor(icon, isDarkTheme(theme))} />
      </View>
      <Text variant="body" fontWeight="bold">
        {getReferralTierLabel(t, tier)}
      </Text>
      <Text variant="caption" color="secondary" numberOfLines={1} align="right" style={styles.subtitle}>
        {t('referrals.tier.caption', 'Your referral tier')}
      </Text>
    </View>
  );
}

interface ControlActionProps {
  action: ReferralControlAction;
  /** Stands over the button's upper edge. */
  children: ReactNode;
}

/**
 * The label serves twice, as visible text and as the accessible name, so the text may be cut to
 * one line without loss to a screen reader. Children come last, which draws them over the icon and
 * the label where they overlap.
 */
function ControlAction({ action, children }: ControlActionProps) {
  const { theme } = useUnistyles();
  const { key, label, icon, iconColor, onPress } = action;
  return (
    <MotionPressable
      accessibilityRole="button"
      accessibilityLabel={label}
      onPress={onPress}
      testID={`referrals.controls.${key}`}
      style={styles.item}
    >
      <View style={styles.square}>
        <NativeIcon name={icon} size={22} color={getGlyphColor(iconColor, isDarkTheme(theme))} />
      </View>
      <Text variant="caption" color="primary" align="center" numberOfLines={1}>
        {label}
      </Text>
      {children}
    </MotionPressable>
  );
}

/**
 * Each item takes 23% of the grid's inner width, so four take 92% and the remaining 8% must hold
 * three gaps of 6. At an inner width of 320 that is 294.4 + 18 = 312.4, which fits; a fifth item
 * wraps. A wider item or gap has to keep that sum within the row. Items leave their overflow
 * visible so that a badge over the upper edge is not clipped.
 */
const styles = StyleSheet.create((theme) => ({
  section: { gap: theme.spacing.md },
  panel: {
    padding: theme.layout.cardPadding,
    borderRadius: theme.layout.cardRadius,
    borderWidth: theme.border.width,
    borderColor: theme.colors.glassBorder,
  },
  hero: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    gap: theme.spacing.md,
    paddingVertical: theme.spacing.md,
  },
  tier: {
    width: 36,
    height: 36,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: theme.radius.full,
  },
  subtitle: { flex: 1, minWidth: 0 },
  grid: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    // Four fit beside each other on the narrowest phones.
    columnGap: 6,
    rowGap: theme.spacing.xl,
    paddingHorizontal: theme.spacing.sm,
  },
  item: {
    width: '23%',
    alignItems: 'center',
    gap: theme.spacing.sm,
    paddingTop: theme.spacing.sm,
    overflow: 'visible',
  },
  square: {
    width: 52,
    height: 52,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: theme.radius.lg,
    borderWidth: theme.border.width,
    borderColor: theme.colors.glassBorder,
    backgroundColor: theme.colors.glassInset,
  },
}));
