import { ActivityIndicator, ScrollView, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { toasts } from '@/core/toasts';
import type { SheetControls } from '@/frame/sheets/sheetPayloads';
import { openLink } from '@/platform/links';
import { Badge } from '@/ui/badge/Badge';
import { Button } from '@/ui/controls/Button';
import { FactRow } from '@/ui/display/FactRow';
import { ErrorBanner } from '@/ui/feedback/ErrorBanner';
import { useFailureText } from '@/ui/feedback/useFailureText';
import { t, useTranslation } from '@/ui/language';
import { useBottomSafeArea } from '@/ui/layout/safeArea';
import { SheetHeader } from '@/ui/sheets/SheetHeader';
import { Text } from '@/ui/text/Text';
import type { MarketRulesSheetPayload } from './rulesSheet';

interface MarketRulesSheetBodyProps extends SheetControls {
  payload: MarketRulesSheetPayload;
  /** The venue's record is being read for the first time. */
  loading: boolean;
  /** Given only while that read has failed. */
  onRetry?: () => void;
}

async function openOutside(url: string): Promise<void> {
  if (!(await openLink(url))) toasts.error(t('common.linkFailed', "Couldn't open the link"));
}

function listFacts(payload: MarketRulesSheetPayload) {
  const {
    resolved,
    resolutionStatus,
    closesLabel = t('market.rules.closes', 'Trading closes'),
    closesAt,
    venueLabel,
    venueUrl,
  } = payload;
  return [
    {
      key: 'status',
      label: resolved ? t('market.rules.result', 'Result') : t('prediction.search.facet.status', 'Status'),
      value: resolutionStatus,
    },
    { key: 'closes', label: closesLabel, value: closesAt },
    {
      key: 'source',
      label: t('assistant.sources.resolution', 'Resolution source'),
      value: payload.sourceLabel,
      url: payload.sourceUrl,
    },
    {
      key: 'venue',
      label: venueUrl
        ? t('market.rules.official', 'Official rules')
        : t('sheets.historyDetails.venue', 'Venue'),
      value: venueLabel,
      url: venueUrl,
    },
  ].flatMap(({ value, ...fact }) => (value ? { ...fact, value } : []));
}

export function MarketRulesSheetBody({
  payload,
  loading,
  onRetry,
  onClose,
  scrollRef,
}: MarketRulesSheetBodyProps) {
  const { t } = useTranslation();
  const { theme } = useUnistyles();
  const paddingBottom = useBottomSafeArea() + theme.spacing.xxl;
  const { marketTitle, eventTitle, rules, answer = rules, resolved, tags = [], onAskNuvra } = payload;
  const failure = useFailureText(t('market.rules.failed', "Couldn't load the venue's latest rules."));
  const facts = listFacts(payload);
  const saysMore = rules !== undefined && rules.replace(/\s+/g, ' ') !== answer?.replace(/\s+/g, ' ');
  return (
    <View style={styles.sheet} testID="prediction.rules.sheet">
      <SheetHeader
        title={t('sports.gameDay.rules', 'Rules')}
        subtitle={marketTitle || eventTitle}
        onClose={onClose}
        testID="prediction.rules.header"
      />
      <ScrollView
        ref={scrollRef}
        nestedScrollEnabled
        showsVerticalScrollIndicator={false}
        style={styles.scroll}
      >
        <View style={[styles.content, { paddingBottom }]}>
          {onRetry && (
            <ErrorBanner
              tone="warning"
              message={failure}
              action={{ label: t('common.tryAgain', 'Try again'), onPress: onRetry }}
              testID="prediction.rules.error"
            />
          )}
          <View style={styles.summary}>
            <View style={styles.summaryHead}>
              <Text variant="caption" color="secondary" fontWeight="semiBold" accessibilityRole="header">
                {resolved
                  ? t('market.rules.howEnded', 'How it resolved')
                  : t('market.rules.how', 'How it resolves')}
              </Text>
              {loading && (
                <ActivityIndicator
                  color={theme.colors.secondaryText}
                  accessibilityLabel={t('market.rules.loading', 'Loading the rules…')}
                  testID="prediction.rules.loading"
                />
              )}
            </View>
            {answer ? (
              <Text variant="body" fontWeight="semiBold" selectable testID="prediction.rules.answer">
                {answer}
              </Text>
            ) : (
              // What could not be read is no market without rules.
              !onRetry && (
                <Text variant="bodySmall" color="secondary" testID="prediction.rules.none">
                  {loading
                    ? t('market.rules.loading', 'Loading the rules…')
                    : t('market.rules.none', "The rules of this market aren't available here.")}
                </Text>
              )
            )}
          </View>
          {saysMore && (
            <View style={styles.section}>
              <Text variant="bodySmall" color="primary" fontWeight="semiBold" accessibilityRole="header">
                {t('market.rules.full', 'Full rules')}
              </Text>
              <Text variant="bodySmall" color="secondary" selectable testID="prediction.rules.text">
                {rules}
              </Text>
            </View>
          )}
          <View>
            {facts.map(({ key, label, value, url }, index) => (
              <FactRow
                key={key}
                label={label}
                value={value}
                onPress={url ? () => void openOutside(url) : undefined}
                divider={index < facts.length - 1}
                testID={`prediction.rules.${key}`}
              />
            ))}
          </View>
          {tags.length > 0 && (
            <View style={styles.tags} testID="prediction.rules.tags">
              {tags.map((tag) => (
                <Badge key={tag} text={tag} variant="neutral" />
              ))}
            </View>
          )}
          {onAskNuvra && (
            <Button
              variant="secondary"
              leftIcon={{ name: 'sparkles-outline' }}
              onPress={onAskNuvra}
              testID="prediction.rules.ask"
            >
              {t('positions.sheet.ask', 'Ask Nuvra')}
            </Button>
          )}
        </View>
      </ScrollView>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  sheet: { flex: 1, gap: theme.spacing.lg },
  scroll: { flex: 1 },
  content: { gap: theme.spacing.xl, paddingHorizontal: theme.layout.pageGutter },
  summary: {
    gap: theme.spacing.xs,
    padding: theme.layout.cardPadding,
    borderRadius: theme.radius.xl,
    backgroundColor: theme.semanticColors.surface.interactive,
  },
  summaryHead: {
    minHeight: theme.sizes.iconMd,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
  },
  section: { gap: theme.spacing.sm },
  tags: { flexDirection: 'row', flexWrap: 'wrap', gap: theme.spacing.sm },
}));
