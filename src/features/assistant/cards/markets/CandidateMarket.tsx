import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import type { AssistantMarketArtifact } from '@/core/predictions/assistant/assistantRecords';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { useTranslation } from '@/ui/language';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';
import { tabularFigures } from '@/ui/text/tabularFigures';
import { useArtifactClock } from '../artifactClock';
import type { CardOpening, CardTrading } from '../cardCallbacks';
import { formatArtifactPercent } from '../pieces/artifactFormats';
import { describeOutcomeTrade, getOutcomeTrade } from './outcomeTrade';

interface CandidateMarketProps extends CardTrading, CardOpening {
  market: AssistantMarketArtifact;
  eventId: string;
}

/** One market of an event, with one button that buys its Yes. */
export function CandidateMarket({ market, eventId, onOpenArtifact, ...trading }: CandidateMarketProps) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  const now = useArtifactClock();
  const yes = market.outcomes.find(({ outcomeIndex }) => outcomeIndex === 0);
  const trade = getOutcomeTrade(market, 'YES', `${eventId}:${market.id}`, trading, now);
  const { selection, isPending, sourceId } = trade;
  const chance = formatArtifactPercent(yes?.price);
  const names = { outcome: t('prediction.common.yes', 'Yes'), chance, market: market.title };
  return (
    <View style={styles.row}>
      <MotionPressable
        feedback="row"
        accessibilityRole="button"
        accessibilityLabel={t('assistant.card.open', 'Open {{title}}', { title: market.title })}
        accessibilityHint={t('assistant.event.openHint', 'Opens the complete market')}
        disabled={!market.slug}
        disabledOpacity={1}
        onPress={() => onOpenArtifact(market)}
        style={styles.title}
        testID="assistant.event.market"
      >
        <Text variant="bodySmall" fontWeight="semiBold" color="primary" numberOfLines={2}>
          {market.title}
        </Text>
      </MotionPressable>
      <MotionPressable
        accessibilityRole="button"
        {...describeOutcomeTrade(trade, names, t)}
        disabled={!selection}
        onPress={() => selection && trading.onStartTrade(selection, sourceId)}
        style={styles.yes}
        testID="assistant.event.yes"
      >
        <Text variant="caption" fontWeight="semiBold" style={styles.ink}>
          {isPending ? t('assistant.event.check', 'CHECK') : t('assistant.event.yes', 'YES')}
        </Text>
        <View style={styles.figure}>
          <Text variant="body" fontWeight="bold" style={[styles.ink, tabularFigures]}>
            {chance}
          </Text>
          {selection && <NativeIcon sf="arrow.up.right" name="arrow-up" size={12} color={colors.primary} />}
        </View>
      </MotionPressable>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: theme.spacing.md,
    paddingVertical: theme.spacing.sm,
  },
  title: { flex: 1, minWidth: 0, minHeight: 44, justifyContent: 'center' },
  yes: {
    minWidth: 76,
    minHeight: theme.layout.controlMinHeight,
    justifyContent: 'center',
    paddingHorizontal: theme.spacing.md,
    paddingVertical: theme.spacing.xs,
    borderRadius: theme.radius.md,
    borderCurve: 'continuous',
    backgroundColor: theme.colors.successSoft,
  },
  ink: { color: theme.colors.predictionYes },
  figure: { flexDirection: 'row', alignItems: 'center', gap: theme.spacing.xs },
}));
