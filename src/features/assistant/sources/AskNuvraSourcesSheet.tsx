import { useRef } from 'react';
import { ScrollView, type ScrollViewInstance, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import type { AssistantCitation } from '@/core/predictions/assistant/assistantRecords';
import { InlineSheet } from '@/frame/sheets/InlineSheet';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { useTranslation } from '@/ui/language';
import { SheetHeader } from '@/ui/sheets/SheetHeader';
import { Text } from '@/ui/text/Text';
import { SourceRow } from './SourceRow';

interface AskNuvraSourcesSheetProps {
  open: boolean;
  /** Those of one answer. Keep them until the sheet has gone, or it empties while it closes. */
  citations: readonly AssistantCitation[];
  onClose: () => void;
}

/** What stands behind an answer, and the only place from where all of its sources open. */
export function AskNuvraSourcesSheet({ open, citations, onClose }: AskNuvraSourcesSheetProps) {
  const { t } = useTranslation();
  const scrollable = useRef<ScrollViewInstance>(null);
  const title = t('assistant.sources.title', 'Sources & checks');
  return (
    <InlineSheet name="ask-nuvra-sources" title={title} open={open} onClose={onClose} scrollRef={scrollable}>
      <SheetHeader
        title={title}
        onClose={onClose}
        closeAccessibilityLabel={t('assistant.sources.close', 'Close sources')}
        testID="assistant.sources"
      />
      <ScrollView ref={scrollable} contentContainerStyle={styles.page}>
        <View>
          <CheckRow
            icon="link"
            label={t('assistant.sources.links', 'Links open only when they are listed as a source.')}
          />
          <CheckRow
            icon="pulse"
            label={t('assistant.sources.prices', 'Prices are read again before you review a trade.')}
          />
          <CheckRow
            icon="hand-left"
            label={t('assistant.sources.confirm', 'Nothing is bought until you confirm it.')}
          />
        </View>
        <View>
          <Text variant="body" fontWeight="bold" color="primary" accessibilityRole="header">
            {t('assistant.sources.list', 'Sources')}
          </Text>
          <Text variant="caption" color="secondary">
            {t(
              'assistant.sources.advice',
              'Answers can be wrong. Check the sources and the market’s rules before you trade.',
            )}
          </Text>
        </View>
        {citations.length > 0 ? (
          <View>
            {citations.map((citation, index) => (
              <View key={citation.id} style={index > 0 && styles.divided}>
                <SourceRow citation={citation} />
              </View>
            ))}
          </View>
        ) : (
          <View style={styles.empty} testID="assistant.sources.empty">
            <Text variant="bodySmall" color="secondary">
              {t('assistant.sources.none', 'This answer names no sources.')}
            </Text>
          </View>
        )}
      </ScrollView>
    </InlineSheet>
  );
}

interface CheckRowProps {
  /** The glyph where the platform has no symbols of its own. */
  icon: string;
  label: string;
}

/** Something that holds for every answer. */
export function CheckRow({ icon, label }: CheckRowProps) {
  const { colors } = useUnistyles().theme;
  return (
    <View style={styles.check}>
      <NativeIcon sf="checkmark.circle.fill" name={icon} size={19} color={colors.primary} />
      <Text variant="bodySmall" lineHeight={20} color="primary" style={styles.checkText}>
        {label}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  page: {
    gap: theme.spacing.lg,
    paddingTop: theme.spacing.md,
    paddingHorizontal: theme.layout.pageGutter,
    paddingBottom: theme.spacing.xxl,
  },
  check: { flexDirection: 'row', alignItems: 'center', gap: theme.spacing.md, minHeight: 46 },
  checkText: { flex: 1 },
  divided: { borderTopWidth: theme.border.width, borderTopColor: theme.border.color },
  empty: {
    padding: theme.spacing.lg,
    borderRadius: theme.radius.md,
    borderCurve: 'continuous',
    backgroundColor: theme.semanticColors.surface.interactive,
  },
}));
