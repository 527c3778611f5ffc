import type { ReactNode } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { type IconFamily, NativeIcon } from '@/ui/controls/NativeIcon';
import { useTranslation } from '@/ui/language';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';
import { keyOfResult, type SearchSuggestion } from '../answers/searchRecords';
import type { RecentPredictionSearch } from '../recents/recentSearches';
import type { PredictionSmartSearchScope } from '../searchRoutes';
import { getPopularSearches } from './popularSearches';
import { getStartingPoints } from './startingPoints';

const MOST_RECENTS = 5;

interface PredictionSmartSearchEmptyStateProps {
  scope: PredictionSmartSearchScope;
  /** Newest first. */
  recents: readonly RecentPredictionSearch[];
  suggestions: readonly SearchSuggestion[];
  onRecentPress: (recent: RecentPredictionSearch) => void;
  onSuggestionPress: (suggestion: SearchSuggestion) => void;
}

/** Where to begin while nothing is searched for. */
export function PredictionSmartSearchEmptyState({
  scope,
  recents,
  suggestions,
  onRecentPress,
  onSuggestionPress,
}: PredictionSmartSearchEmptyStateProps) {
  const { t } = useTranslation();
  const popular = getPopularSearches(suggestions, scope);
  return (
    <View style={styles.landing} testID="prediction.search.landing">
      {recents.length > 0 && (
        <Section title={t('prediction.search.continue', 'Continue')}>
          {recents.slice(0, MOST_RECENTS).map((recent) => (
            <LandingRow
              key={keyOfResult(recent)}
              icon={{ name: 'time-outline' }}
              title={recent.title}
              subtitle={recent.subtitle}
              onPress={() => onRecentPress(recent)}
              testID={`prediction.search.recent.${keyOfResult(recent)}`}
            />
          ))}
        </Section>
      )}
      <Section title={t('prediction.search.start', 'Start here')}>
        {getStartingPoints(t).map(({ icon, title, subtitle, value }) => (
          <LandingRow
            key={value}
            icon={icon}
            title={title}
            subtitle={subtitle}
            leadsOn
            onPress={() => onSuggestionPress({ type: 'query', label: title, value })}
            testID={`prediction.search.start.${value}`}
          />
        ))}
      </Section>
      {popular.length > 0 && (
        <Section title={t('prediction.search.popular', 'Popular searches')}>
          <View style={styles.pills}>
            {popular.map((suggestion) => (
              <MotionPressable
                key={`${suggestion.type}:${suggestion.value}`}
                feedback="compact"
                accessibilityRole="button"
                onPress={() => onSuggestionPress(suggestion)}
                testID={`prediction.search.popular.${suggestion.value}`}
                style={styles.pill}
              >
                <Text variant="bodySmall" fontWeight="bold" numberOfLines={1}>
                  {suggestion.label}
                </Text>
              </MotionPressable>
            ))}
          </View>
        </Section>
      )}
    </View>
  );
}

function Section({ title, children }: { title: string; children: ReactNode }) {
  return (
    <View>
      <Text variant="body" fontWeight="bold" accessibilityRole="header" style={styles.title}>
        {title}
      </Text>
      {children}
    </View>
  );
}

function LandingRow({
  icon,
  title,
  subtitle,
  leadsOn = false,
  onPress,
  testID,
}: {
  icon: { family?: IconFamily; name: string };
  title: string;
  subtitle?: string;
  leadsOn?: boolean;
  onPress: () => void;
  testID: string;
}) {
  const { colors } = useUnistyles().theme;
  return (
    <MotionPressable
      feedback="row"
      accessibilityRole="button"
      onPress={onPress}
      testID={testID}
      style={styles.row}
    >
      <View style={styles.icon}>
        <NativeIcon {...icon} size={20} color={colors.typography} />
      </View>
      <View style={styles.texts}>
        <Text variant="bodySmall" color="primary" fontWeight="bold" numberOfLines={1}>
          {title}
        </Text>
        {subtitle ? (
          <Text variant="caption" color="secondary" numberOfLines={2}>
            {subtitle}
          </Text>
        ) : null}
      </View>
      {leadsOn && <NativeIcon name="chevron-forward" size={18} color={colors.tertiaryText} />}
    </MotionPressable>
  );
}

const styles = StyleSheet.create((theme) => ({
  landing: {
    gap: theme.spacing.xxl,
    paddingTop: theme.spacing.md,
    paddingHorizontal: theme.layout.pageGutter,
  },
  title: { paddingBottom: theme.spacing.xs },
  row: {
    minHeight: theme.layout.rowMinHeight,
    flexDirection: 'row',
    alignItems: 'center',
    gap: theme.spacing.md,
    paddingVertical: theme.spacing.sm,
  },
  icon: {
    width: 40,
    height: 40,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: theme.radius.md,
    backgroundColor: theme.semanticColors.surface.group,
  },
  texts: { flex: 1 },
  pills: { flexDirection: 'row', flexWrap: 'wrap', gap: theme.spacing.sm, paddingTop: theme.spacing.sm },
  pill: {
    minHeight: 40,
    maxWidth: '100%',
    justifyContent: 'center',
    paddingHorizontal: theme.spacing.lg,
    borderRadius: theme.radius.full,
    backgroundColor: theme.semanticColors.surface.group,
  },
}));
