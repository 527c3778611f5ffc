import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { CATEGORY_CONFIGS } from '@/core/markets/categories/categories';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { SegmentedControl } from '@/ui/controls/segments/SegmentedControl';
import { haptics } from '@/ui/haptics';
import { type Translate, useTranslation } from '@/ui/language';
import { FilterPill } from '@/ui/sheets/FilterPill';
import { ChipSection, FilterChip, FilterSection } from './ChipSection';
import { PresetCard } from './PresetCard';
import type { SignalsFilterOption } from './signalOptions';
import {
  choosePreset,
  clearTraderField,
  type SignalsFilterDraft,
  setDraftField,
  type TraderFields,
} from './signalsFilter';
import {
  formatActiveWithin,
  formatExpectedValue,
  formatLeastSharpe,
  formatMultiplier,
  formatStreak,
  getTraderChips,
} from './traderChips';
import {
  getDepositTiers,
  getGrowthTypes,
  getTraderLabels,
  getTraderPresets,
  getTraderViews,
} from './traderOptions';
import type { EditDraft, SignalsFilterState } from './useSignalsFilter';

interface TraderFilterFieldsProps {
  draft: SignalsFilterDraft;
  edit: EditDraft;
}

/** Which traders a list shows: by a strategy, or by each of their figures. */
export function TraderFilterFields({ draft, edit }: Pick<SignalsFilterState, 'draft' | 'edit'>) {
  const { t } = useTranslation();
  return (
    <>
      <SegmentedControl
        options={[
          { value: 'strategy', label: t('sheets.signalsFilter.traderModes.strategy', 'Strategies') },
          { value: 'customize', label: t('sheets.signalsFilter.traderModes.customize', 'Customize') },
        ]}
        value={draft.traderMode}
        onValueChange={(mode) => edit((latest) => setDraftField(latest, 'traderMode', mode))}
        accessibilityLabel={t('sheets.signalsFilter.traderModes.label', 'How to choose traders')}
        testID="prediction.filters.traderMode"
      />
      <Summary draft={draft} edit={edit} />
      {draft.traderMode === 'strategy' ? (
        <View accessibilityRole="radiogroup" style={styles.wrap}>
          {getTraderPresets(t).map((preset) => (
            <PresetCard
              key={preset.id}
              preset={preset}
              selected={preset.id === draft.selectedPresetId}
              onPress={() => edit((latest) => choosePreset(latest, preset))}
            />
          ))}
        </View>
      ) : (
        <CustomFields draft={draft} edit={edit} />
      )}
    </>
  );
}

/** What the traders are narrowed by now. A press takes one of it away. */
function Summary({ draft, edit }: TraderFilterFieldsProps) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  const chips = getTraderChips(draft, t);
  if (chips.length === 0) return null;
  return (
    <View style={styles.wrap} testID="prediction.filters.summary">
      {chips.map(({ key, label, field }) => (
        <FilterPill
          key={key}
          selected
          label={label}
          accessibilityLabel={t('sheets.signalsFilter.removeFilter', 'Remove “{{filter}}”', {
            filter: label,
          })}
          trailingAccessory={<NativeIcon name="close" size={14} color={colors.secondaryText} />}
          onPress={() => {
            haptics.select();
            edit((latest) => clearTraderField(latest, field));
          }}
          testID={`prediction.filters.summary.${key}`}
        />
      ))}
    </View>
  );
}

function CustomFields({ draft, edit }: TraderFilterFieldsProps) {
  const { t } = useTranslation();
  const any = { value: undefined, label: t('sheets.signalsFilter.common.any', 'Any') };
  /** What a section needs to choose one value of a field. */
  const choice = <Name extends keyof TraderFields>(field: Name) => ({
    chosen: draft[field],
    onPress: (value: SignalsFilterDraft[Name]) => edit((latest) => setDraftField(latest, field, () => value)),
  });
  const least = (values: readonly number[], format: (value: number, t: Translate) => string) => [
    any,
    ...values.map((value): SignalsFilterOption<number | undefined> => ({ value, label: format(value, t) })),
  ];
  const toggle = (field: 'profitableOnly' | 'excludeBots') =>
    edit((latest) => setDraftField(latest, field, (isOn) => (isOn ? undefined : true)));
  return (
    <>
      <ChipSection
        title={t('sheets.signalsFilter.sections.traderView', 'List')}
        icon="format-list-bulleted"
        options={getTraderViews(t)}
        {...choice('traderView')}
      />
      <ChipSection
        title={t('sheets.signalsFilter.sections.traderLabel', 'Record')}
        icon="trophy-outline"
        options={getTraderLabels(t)}
        {...choice('traderLabel')}
      />
      <FilterSection title={t('sheets.signalsFilter.sections.quick', 'Only')} icon="filter-variant">
        <FilterChip
          role="checkbox"
          label={t('sheets.signalsFilter.quick.profitableOnly', 'Profitable only')}
          selected={draft.profitableOnly === true}
          onPress={() => toggle('profitableOnly')}
        />
        <FilterChip
          role="checkbox"
          label={t('sheets.signalsFilter.quick.excludeBots', 'Without bots')}
          selected={draft.excludeBots === true}
          onPress={() => toggle('excludeBots')}
        />
      </FilterSection>
      <ChipSection
        title={t('sheets.signalsFilter.sections.activeWithin', 'Last trade')}
        icon="clock-outline"
        options={[
          any,
          ...['1d', '7d', '30d'].map((value) => ({ value, label: formatActiveWithin(value, t) })),
        ]}
        {...choice('activeWithin')}
      />
      <ChipSection
        title={t('sheets.signalsFilter.sections.minStreak', 'Winning streak')}
        icon="fire"
        options={least([3, 5, 10], formatStreak)}
        {...choice('minStreak')}
      />
      <ChipSection
        title={t('sheets.signalsFilter.sections.minAvgWin', 'Expected value')}
        icon="cash"
        options={least([100, 500, 1000], formatExpectedValue)}
        {...choice('minAvgWin')}
      />
      <ChipSection
        title={t('sheets.signalsFilter.sections.minSharpe', 'Return for the risk')}
        icon="scale-balance"
        options={least([0.5, 1, 1.3], formatLeastSharpe)}
        {...choice('minSharpe')}
      />
      <ChipSection
        title={t('sheets.signalsFilter.sections.minMultiplier', 'Growth of their money')}
        icon="sprout"
        options={least([1.1, 1.5, 2], formatMultiplier)}
        {...choice('minMultiplier')}
      />
      <ChipSection
        title={t('sheets.signalsFilter.sections.growthType', 'Style')}
        icon="chart-line"
        options={[any, ...getGrowthTypes(t)]}
        {...choice('growthType')}
      />
      <ChipSection
        title={t('sheets.signalsFilter.sections.depositTier', 'Deposits')}
        icon="bank-outline"
        options={[any, ...getDepositTiers(t)]}
        {...choice('depositTier')}
      />
      <ChipSection
        title={t('sheets.signalsFilter.sections.traderCategory', 'Category')}
        icon="shape-outline"
        options={[
          any,
          ...CATEGORY_CONFIGS.filter(({ id }) => id !== 'all').map(({ id, name }) => ({
            value: id,
            label: name,
          })),
        ]}
        {...choice('traderCategory')}
      />
    </>
  );
}

const styles = StyleSheet.create((theme) => ({
  wrap: { flexDirection: 'row', flexWrap: 'wrap', gap: theme.spacing.sm },
}));
