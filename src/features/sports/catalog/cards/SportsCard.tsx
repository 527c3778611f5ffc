/*
 * Draws the cards that lead from the catalog to sports: one for a given sport, one for the rest.
 * Both build their own icon bubble and texts, then hand them to one private card that lays out
 * title, footer and chevron. A press runs through that private card, which gives the haptic tap
 * before it calls the caller's callback. The cards keep no state, and colors and spacing come from
 * the current theme.
 */
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { haptics } from '@/ui/haptics';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';
import { withAlpha } from '@/ui/theme/withAlpha';
import type { SortedSport } from '../competitions';
import { getSportGlyph } from './sportGlyph';

/** Leads to the leagues of one sport. */
export function SportsCard({ sport, onPress }: { sport: SortedSport; onPress: () => void }) {
  const { colors } = useUnistyles().theme;
  // A sport may come without a color, so the theme's primary color stands in. The bubble uses the
  // result twice: 0x16 / 255 is about 0.09 opacity for the fill, 0x22 / 255 about 0.13 for the
  // border, which keeps the edge slightly stronger.
  const color = sport.color ?? colors.primary;
  return (
    <BrowseCard
      label={`Open ${sport.name} leagues`}
      title={sport.name}
      footer={describeLeagues(sport.leagueCount)}
      onPress={onPress}
      testID={`sports.catalog.sport.${sport.id}`}
    >
      <View
        style={[
          styles.bubble,
          { backgroundColor: withAlpha(color, 0x16 / 255), borderColor: withAlpha(color, 0x22 / 255) },
        ]}
      >
        <NativeIcon
          family="MaterialCommunityIcons"
          name={getSportGlyph(sport.id)}
          size={24}
          color={colors.typography}
        />
      </View>
    </BrowseCard>
  );
}

/**
 * Zero reads "Browse", since "0 leagues" would suggest that nothing is behind the card; 1 gives "1
 * league" and 12 gives "12 leagues".
 */
function describeLeagues(count: number): string {
  if (count === 0) return 'Browse';
  return count === 1 ? '1 league' : `${count} leagues`;
}

/** Leads to the sports that have no card here. */
export function MoreSportsCard({ onPress }: { onPress: () => void }) {
  const { colors } = useUnistyles().theme;
  return (
    <BrowseCard
      label="Open more sports"
      title="More sports"
      footer="All sports"
      onPress={onPress}
      testID="sports.catalog.moreSports"
    >
      <View style={styles.bubble}>
        <NativeIcon name="grid-outline" size={24} color={colors.secondaryText} />
      </View>
    </BrowseCard>
  );
}

interface BrowseCardProps {
  label: string;
  title: string;
  footer: string;
  onPress: () => void;
  testID: string;
  children: ReactNode;
}

/**
 * The label becomes the accessible name of the whole button, so it must say where the press leads
 * without the title or footer.
 */
function BrowseCard({ label, title, footer, onPress, testID, children }: BrowseCardProps) {
  const { colors } = useUnistyles().theme;
  return (
    <MotionPressable
      feedback="card"
      accessibilityRole="button"
      accessibilityLabel={label}
      onPress={() => {
        haptics.tap();
        onPress();
      }}
      testID={testID}
      style={styles.card}
    >
      {children}
      <Text variant="body" fontWeight="semiBold" numberOfLines={1}>
        {title}
      </Text>
      <View style={styles.footer}>
        <Text variant="caption" numberOfLines={1} style={styles.footerText}>
          {footer}
        </Text>
        <NativeIcon name="chevron-forward" size={14} color={colors.secondaryText} />
      </View>
    </MotionPressable>
  );
}

/**
 * The bubble is a circle because its radius of 22 is half of 44. Its transparent border keeps the
 * same width as a tinted one, so both kinds of card line up.
 */
const styles = StyleSheet.create((theme) => ({
  card: {
    gap: theme.spacing.sm,
    padding: theme.spacing.lg,
    borderRadius: theme.layout.cardRadius,
    borderCurve: 'continuous',
    backgroundColor: theme.semanticColors.surface.group,
  },
  bubble: {
    width: 44,
    height: 44,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 22,
    borderWidth: 1,
    borderColor: 'transparent',
    backgroundColor: theme.semanticColors.surface.interactive,
  },
  footer: { flexDirection: 'row', alignItems: 'center', gap: theme.spacing.xs },
  footerText: { flex: 1 },
}));
