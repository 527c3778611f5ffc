import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import type { AssistantMarketArtifact } from '@/core/predictions/assistant/assistantRecords';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { useTranslation } from '@/ui/language';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';
import type { CardOpening, CardTrading } from '../cardCallbacks';
import { OutcomeActions } from './OutcomeActions';

const SHOWN = 4;

interface EventMarketsProps extends CardTrading, CardOpening {
  event: { id: string; markets: readonly AssistantMarketArtifact[] };
}

/** The first markets of a game, each with the buttons of its outcomes. */
export function EventMarkets({ event, onOpenArtifact, ...trading }: EventMarketsProps) {
  const { t } = useTranslation();
  const { text } = useUnistyles().theme.semanticColors;
  const more = event.markets.length - SHOWN;
  return (
    <>
      {event.markets.slice(0, SHOWN).map((market) => (
        <View key={market.id} style={styles.market}>
          <MotionPressable
            feedback="row"
            accessibilityRole="button"
            accessibilityLabel={t('assistant.card.open', 'Open {{title}}', { title: market.title })}
            disabled={!market.slug}
            disabledOpacity={1}
            onPress={() => onOpenArtifact(market)}
            style={styles.title}
            testID="assistant.game.market"
          >
            <Text
              variant="bodySmall"
              fontWeight="semiBold"
              color="primary"
              numberOfLines={2}
              style={styles.text}
            >
              {market.title}
            </Text>
            {market.slug ? (
              <NativeIcon sf="chevron.right" name="chevron-forward" size={13} color={text.secondary} />
            ) : null}
          </MotionPressable>
          <OutcomeActions market={market} sourceId={`${event.id}:${market.id}`} compact {...trading} />
        </View>
      ))}
      {more > 0 && (
        <Text variant="caption" color="secondary">
          {t('assistant.game.more', '+{{more}} more markets in the full event', { more })}
        </Text>
      )}
    </>
  );
}

const styles = StyleSheet.create((theme) => ({
  market: { gap: theme.spacing.xs },
  title: { flexDirection: 'row', alignItems: 'center', gap: theme.spacing.sm, minHeight: 40 },
  text: { flexShrink: 1 },
}));
