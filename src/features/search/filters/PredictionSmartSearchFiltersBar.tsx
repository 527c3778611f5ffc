import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Badge } from '@/ui/badge/Badge';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { useTranslation } from '@/ui/language';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { FilterPill } from '@/ui/sheets/FilterPill';
import { SectionTabs } from '@/ui/sheets/SectionTabs';
import { Text } from '@/ui/text/Text';
import type { FacetKey, PredictionSmartSearchResponse } from '../answers/searchRecords';
import { isPredictionSmartSearchScope, type PredictionSmartSearchScope } from '../searchRoutes';
import { FilterPanel, type FilterPanelProps } from './FilterPanel';
import { getIntentLabels, getScopeTabs } from './filterLabels';
import { getPredictionSmartActiveFilterCount } from './searchFilters';

interface PredictionSmartSearchFiltersBarProps extends Omit<FilterPanelProps, 'facetCounts'> {
  scope: PredictionSmartSearchScope;
  onScopeChange: (scope: PredictionSmartSearchScope) => void;
  onToggleFacet: (key: FacetKey, slug: string) => void;
  onClear: () => void;
  isPanelOpen: boolean;
  onPanelToggle: () => void;
  /** Absent while nothing is searched for: then there is nothing to narrow either. */
  summary?: string;
  response: PredictionSmartSearchResponse | undefined;
}

/** Where a search looks, and how its answers are narrowed and ordered. The screen holds what is chosen. */
export function PredictionSmartSearchFiltersBar({
  scope,
  onScopeChange,
  onClear,
  isPanelOpen,
  onPanelToggle,
  summary,
  response,
  ...panel
}: PredictionSmartSearchFiltersBarProps) {
  const { t } = useTranslation();
  return (
    <View style={styles.bar}>
      {/* First, so that the tabs stay where they are when an answer comes in. */}
      <SectionTabs
        variant="filter"
        size="compact"
        items={getScopeTabs(t)}
        activeKey={scope}
        onChange={(key) => {
          if (isPredictionSmartSearchScope(key)) onScopeChange(key);
        }}
        accessibilityLabel={t('prediction.search.scopes', 'What to search')}
        contentContainerStyle={styles.gutter}
        testID="prediction.search.scope"
      />
      {summary !== undefined && (
        <View style={[styles.gutter, styles.summary]}>
          <View style={styles.understood}>
            <Text
              variant="caption"
              color="secondary"
              accessibilityLiveRegion="polite"
              testID="prediction.search.count"
            >
              {summary}
            </Text>
            {response &&
              getIntentLabels(response, t).map((label) => (
                <Badge key={label} text={label} size="sm" variant="neutral" />
              ))}
          </View>
          <FilterControls {...panel} {...{ isPanelOpen, onPanelToggle, onClear }} />
        </View>
      )}
      {summary !== undefined && isPanelOpen && <FilterPanel {...panel} facetCounts={response?.facetCounts} />}
    </View>
  );
}

function FilterControls({
  filters,
  sort,
  isPanelOpen,
  onPanelToggle,
  onClear,
}: Pick<
  PredictionSmartSearchFiltersBarProps,
  'filters' | 'sort' | 'isPanelOpen' | 'onPanelToggle' | 'onClear'
>) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  const count = getPredictionSmartActiveFilterCount(filters);
  const label = t('prediction.search.filters', 'Filters');
  return (
    <View style={styles.controls}>
      {(count > 0 || sort !== 'relevance') && (
        <MotionPressable
          feedback="compact"
          accessibilityRole="button"
          accessibilityLabel={t('prediction.search.clearFilters', 'Clear filters')}
          hitSlop={8}
          onPress={onClear}
          testID="prediction.search.filters.clear"
          style={styles.clear}
        >
          <Text variant="caption" fontWeight="semiBold">
            {t('prediction.search.clear', 'Clear')}
          </Text>
        </MotionPressable>
      )}
      <FilterPill
        label={count > 0 ? `${label} · ${count}` : label}
        selected={isPanelOpen || count > 0}
        onPress={onPanelToggle}
        leadingAccessory={<NativeIcon name="options-outline" size={16} color={colors.typography} />}
        testID="prediction.search.filters"
      />
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  bar: { gap: theme.spacing.sm, paddingBottom: theme.spacing.sm },
  gutter: { paddingHorizontal: theme.layout.pageGutter },
  summary: { flexDirection: 'row', alignItems: 'center', gap: theme.spacing.sm },
  understood: { flex: 1, flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: 6 },
  controls: { flexDirection: 'row', alignItems: 'center', gap: theme.spacing.sm },
  clear: { minHeight: 40, justifyContent: 'center' },
}));
