import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { sayOutcome } from '@/core/markets/texts/outcomeTexts';
import type { ComboPositionLeg } from '@/core/positions/predictionPosition';
import { Badge, type BadgeVariant } from '@/ui/badge/Badge';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { MarketArtwork } from '@/ui/display/MarketArtwork';
import { useTranslation } from '@/ui/language';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';
import { tabularFigures } from '@/ui/text/tabularFigures';
import { getLegDetails, getLegState, getLegStateLabel, hasLegMarket, type LegState } from './comboTexts';

interface ComboLegRowProps {
  leg: ComboPositionLeg;
  /** Its place among the picks, from 0. */
  index: number;
  /** Opens the pick's market. */
  onPress?: (leg: ComboPositionLeg) => void;
}

const ARTWORK = 36;
const PILLS: Record<LegState, BadgeVariant> = {
  won: 'success',
  lost: 'error',
  open: 'neutral',
  pending: 'warning',
};

/** One pick of a combo, and how it stands. */
export function ComboLegRow({ leg, index, onPress }: ComboLegRowProps) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  const outcome = sayOutcome(leg.side ?? leg.outcome ?? '', t);
  const market = leg.marketTitle ?? leg.title;
  const details = getLegDetails(leg, t);
  const state = getLegState(leg);
  const open = onPress && hasLegMarket(leg) ? () => onPress(leg) : undefined;
  const content = (
    <>
      {leg.icon ? (
        <MarketArtwork url={leg.icon} size={ARTWORK} />
      ) : (
        <View style={styles.number}>
          <Text variant="caption" color="secondary" fontWeight="semiBold">
            {index + 1}
          </Text>
        </View>
      )}
      <View style={styles.texts}>
        <View style={styles.head}>
          <Text
            variant="bodySmall"
            color="primary"
            fontWeight="semiBold"
            numberOfLines={1}
            style={styles.outcome}
          >
            {outcome}
          </Text>
          <Badge size="sm" variant={PILLS[state]} text={getLegStateLabel(state, t)} />
          {open && <NativeIcon name="chevron-forward" size={14} color={colors.tertiaryText} />}
        </View>
        {market && (
          <Text variant="caption" color="secondary" numberOfLines={2}>
            {market}
          </Text>
        )}
        {leg.eventTitle && leg.eventTitle !== market && (
          <Text variant="caption" color="tertiary" numberOfLines={1}>
            {leg.eventTitle}
          </Text>
        )}
        {details.length > 0 && (
          <View style={styles.details}>
            {details.map((detail) => (
              <Text key={detail} variant="caption" color="tertiary" style={styles.detail}>
                {detail}
              </Text>
            ))}
          </View>
        )}
      </View>
    </>
  );
  const testID = `prediction.combo.leg.${index}`;
  if (!open) {
    return (
      <View style={styles.row} testID={testID}>
        {content}
      </View>
    );
  }
  return (
    <MotionPressable
      feedback="compact"
      accessibilityRole="button"
      accessibilityLabel={`${outcome}, ${market ?? ''}`}
      onPress={open}
      style={styles.row}
      testID={testID}
    >
      {content}
    </MotionPressable>
  );
}

const styles = StyleSheet.create((theme) => ({
  row: { flexDirection: 'row', gap: theme.spacing.md, paddingVertical: theme.spacing.sm },
  number: {
    width: ARTWORK,
    height: ARTWORK,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: theme.radius.md,
    backgroundColor: theme.semanticColors.surface.interactive,
  },
  texts: { flex: 1, minWidth: 0, gap: 2 },
  head: { flexDirection: 'row', alignItems: 'center', gap: theme.spacing.sm },
  outcome: { flex: 1 },
  details: { flexDirection: 'row', flexWrap: 'wrap', columnGap: theme.spacing.md },
  detail: { ...tabularFigures },
}));
