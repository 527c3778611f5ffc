import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import type { AssistantCitation } from '@/core/predictions/assistant/assistantRecords';
import { DAY_AND_TIME, formatDateAs } from '@/platform/formats';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { type Translate, useTranslation } from '@/ui/language';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';
import { parseSafeCitationUrl } from '../answer/safeLinks';
import { openCitation } from './openCitation';

const KINDS: Record<AssistantCitation['kind'], (t: Translate) => string> = {
  nuvra_live_data: (t) => t('assistant.sources.live', 'Nuvra live data'),
  product_documentation: (t) => t('assistant.sources.guide', 'Nuvra product guide'),
  external_web: (t) => t('assistant.sources.web', 'Web source'),
  resolution_source: (t) => t('assistant.sources.resolution', 'Resolution source'),
};

/** One source of an answer. It opens its page if it has a safe one. */
export function SourceRow({ citation }: { citation: AssistantCitation }) {
  const { t } = useTranslation();
  const { text } = useUnistyles().theme.semanticColors;
  const { kind, title, publisher, observedAt, url } = citation;
  const isSafe = parseSafeCitationUrl(url) !== null;
  const time = formatDateAs(observedAt, DAY_AND_TIME);
  return (
    <MotionPressable
      feedback="row"
      accessibilityRole={isSafe ? 'link' : undefined}
      accessibilityLabel={
        isSafe
          ? t('assistant.sources.open', 'Open source: {{title}}', { title })
          : t('assistant.sources.closed', 'Source: {{title}}. Link unavailable.', { title })
      }
      disabled={!isSafe}
      disabledOpacity={1}
      onPress={() => void openCitation(citation)}
      style={styles.row}
      testID="assistant.sources.row"
    >
      <View style={styles.texts}>
        <Text variant="body" fontWeight="semiBold" color="primary">
          {title}
        </Text>
        <Text variant="caption" color="secondary">
          {[KINDS[kind](t), publisher].filter(Boolean).join(' · ')}
        </Text>
        <Text variant="caption" color="secondary">
          {t('assistant.sources.observed', 'Observed {{time}}', { time })}
        </Text>
      </View>
      {isSafe && <NativeIcon sf="arrow.up.right" name="open-outline" size={16} color={text.secondary} />}
    </MotionPressable>
  );
}

const styles = StyleSheet.create((theme) => ({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: theme.spacing.md,
    minHeight: theme.layout.rowMinHeight,
    paddingVertical: theme.spacing.sm,
  },
  texts: { flex: 1, minWidth: 0, gap: 2 },
}));
