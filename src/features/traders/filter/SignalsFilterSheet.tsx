import { type ReactElement, type RefObject, useEffect, useRef, useState } from 'react';
import { ScrollView, type ScrollViewInstance, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { useTagDiscovery } from '@/core/markets/categories/tagQueries';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { haptics } from '@/ui/haptics';
import { type Translate, useTranslation } from '@/ui/language';
import { useResponsiveLayout } from '@/ui/layout/responsiveLayout';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';
import { MarketFilterFields } from './MarketFilterFields';
import { SignalFilterFields } from './SignalFilterFields';
import { SignalsFilterFooter } from './SignalsFilterFooter';
import { clearPreset, hasDraftTraderFilters, setDraftField } from './signalsFilter';
import { TraderFilterFields } from './TraderFilterFields';
import { type SignalsFilterInput, type SignalsFilterState, useSignalsFilter } from './useSignalsFilter';
import { buildMarketCategoryOptions } from './venues';

export interface SignalsFilterSheetProps extends SignalsFilterInput {
  /** Takes the footer to a place of the host's own, over the sheet. */
  registerFooter?: (footer: ReactElement | undefined) => void;
  scrollRef?: RefObject<ScrollViewInstance | null>;
}

/** Narrows a list of signals, markets or traders. Nothing reaches the list before it is applied. */
export function SignalsFilterSheet({ registerFooter, scrollRef, ...input }: SignalsFilterSheetProps) {
  const filter = useSignalsFilter(input);
  const { mode, apply, isPickingVenue, handleApply } = filter;
  const footerHeight = useHostedFooter(filter, registerFooter);
  const { isCompact } = useResponsiveLayout();
  return (
    <View style={styles.sheet} testID="prediction.filters">
      <Header {...filter} />
      {mode === 'markets' ? (
        <View style={styles.markets}>
          <MarketFields
            filter={filter}
            bottomContentInset={registerFooter && !apply.isInline ? footerHeight : 0}
            scrollRef={scrollRef}
          />
        </View>
      ) : (
        <ScrollView
          ref={scrollRef}
          nestedScrollEnabled
          showsVerticalScrollIndicator={false}
          style={styles.scroll}
          contentContainerStyle={[
            styles.sections,
            isCompact && styles.compactSections,
            registerFooter && { paddingBottom: footerHeight },
          ]}
        >
          {mode === 'traders' ? <TraderFilterFields {...filter} /> : <SignalFilterFields {...filter} />}
        </ScrollView>
      )}
      {!isPickingVenue && (!registerFooter || apply.isInline) && (
        <SignalsFilterFooter
          label={apply.label}
          disabled={apply.disabled}
          inline={apply.isInline}
          primary={mode === 'markets'}
          onPress={handleApply}
        />
      )}
    </View>
  );
}

/** Keeps the host's footer up to date, and tells how high it is. */
function useHostedFooter(
  { mode, apply, isPickingVenue, handleApply }: SignalsFilterState,
  registerFooter: SignalsFilterSheetProps['registerFooter'],
): number {
  const [height, setHeight] = useState(0);
  // The footer stays as it is while the draft changes, and applies the draft of the moment of the press.
  const latestApply = useRef(handleApply);
  useEffect(() => {
    latestApply.current = handleApply;
  });
  const { label, disabled, isInline } = apply;
  useEffect(() => {
    if (!registerFooter || isInline || isPickingVenue) return;
    registerFooter(
      <SignalsFilterFooter
        label={label}
        disabled={disabled}
        primary={mode === 'markets'}
        onHeightChange={setHeight}
        onPress={() => latestApply.current()}
      />,
    );
    return () => registerFooter(undefined);
  }, [registerFooter, label, disabled, mode, isInline, isPickingVenue]);
  return height;
}

function getTitle({ mode, isPickingVenue }: SignalsFilterState, t: Translate): string {
  if (isPickingVenue) return t('sheets.signalsFilter.venueLabel', 'Venue');
  if (mode === 'markets') return t('sheets.signalsFilter.filterMarkets', 'Filter markets');
  return mode === 'traders'
    ? t('sheets.signalsFilter.filterTraders', 'Find traders')
    : t('sheets.signalsFilter.filterSignals', 'Filter signals');
}

function Header(filter: SignalsFilterState) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  const { mode, draft, edit, isPickingVenue, canReset, setPage, handleReset } = filter;
  return (
    <View style={styles.header}>
      {isPickingVenue && (
        <MotionPressable
          accessibilityRole="button"
          accessibilityLabel={t('common.back', 'Back')}
          hitSlop={8}
          onPress={() => setPage('filters')}
          testID="prediction.filters.venue.back"
        >
          <NativeIcon name="chevron-back" sf="chevron.left" size={22} color={colors.typography} />
        </MotionPressable>
      )}
      <Text variant="h2" fontWeight="bold" accessibilityRole="header" style={styles.title}>
        {getTitle(filter, t)}
      </Text>
      {mode === 'traders' ? (
        hasDraftTraderFilters(draft) && (
          <HeaderAction
            label={t('sheets.signalsFilter.clearTraders', 'Clear')}
            onPress={() => {
              haptics.select();
              edit(clearPreset);
            }}
            testID="prediction.filters.clear"
          />
        )
      ) : canReset && !isPickingVenue ? (
        <HeaderAction
          label={t('sheets.signalsFilter.resetAll', 'Reset all')}
          onPress={handleReset}
          testID="prediction.filters.reset"
        />
      ) : null}
    </View>
  );
}

interface HeaderActionProps {
  label: string;
  onPress: () => void;
  testID: string;
}

function HeaderAction({ label, onPress, testID }: HeaderActionProps) {
  return (
    <MotionPressable
      accessibilityRole="button"
      accessibilityLabel={label}
      hitSlop={12}
      onPress={onPress}
      testID={testID}
    >
      <Text variant="caption" fontWeight="semiBold" color="primary">
        {label}
      </Text>
    </MotionPressable>
  );
}

interface MarketFieldsProps {
  filter: SignalsFilterState;
  bottomContentInset: number;
  scrollRef?: RefObject<ScrollViewInstance | null>;
}

function MarketFields({ filter, ...list }: MarketFieldsProps) {
  const { draft, edit, showsCategories, setPage } = filter;
  const { data: tags } = useTagDiscovery(showsCategories);
  return (
    <MarketFilterFields
      {...list}
      platforms={filter.venues}
      platform={draft.marketPlatform}
      onPlatformChange={filter.pickVenue}
      categories={buildMarketCategoryOptions(tags)}
      category={draft.marketCategory}
      onCategoryChange={(id) => edit((latest) => setDraftField(latest, 'marketCategory', id))}
      sorts={filter.sorts}
      sort={draft.marketSort}
      onSortChange={(sort) => edit((latest) => setDraftField(latest, 'marketSort', sort))}
      showCategories={showsCategories}
      showSort={filter.sorts.length > 0}
      venuePickerVisible={filter.isPickingVenue}
      onOpenVenuePicker={() => setPage('venue')}
      onCloseVenuePicker={() => setPage('filters')}
    />
  );
}

const styles = StyleSheet.create((theme) => ({
  sheet: { flexGrow: 1, flexShrink: 1, paddingTop: theme.spacing.xxl },
  header: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: theme.spacing.sm,
    paddingHorizontal: theme.layout.pageGutter,
    paddingBottom: theme.spacing.md,
  },
  title: { flex: 1 },
  markets: { flexGrow: 1, flexShrink: 1, paddingHorizontal: theme.layout.pageGutter },
  scroll: { flexGrow: 1, flexShrink: 1 },
  sections: {
    gap: theme.spacing.xl,
    paddingHorizontal: theme.layout.pageGutter,
    paddingBottom: theme.spacing.lg,
  },
  compactSections: { gap: theme.spacing.lg },
}));
