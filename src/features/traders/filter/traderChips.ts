import { CATEGORY_CONFIGS } from '@/core/markets/categories/categories';
import type { Translate } from '@/ui/language';
import type { SignalsFilterOption } from './signalOptions';
import type { SignalsFilterDraft, TraderFields } from './signalsFilter';
import { getDepositTiers, getGrowthTypes, getTraderLabels, getTraderViews } from './traderOptions';

/** One thing that the traders are narrowed by. Removing the chip clears its field. */
export interface TraderFilterChip {
  key: string;
  label: string;
  field: keyof TraderFields;
}

export function getTraderChips(draft: SignalsFilterDraft, t: Translate): TraderFilterChip[] {
  const { traderView, traderLabel, traderCategory, minAvgWin, minMultiplier, minSharpe } = draft;
  const { minStreak, growthType, depositTier, activeWithin, profitableOnly, excludeBots } = draft;
  const nameIn = (options: readonly SignalsFilterOption[], code: string) =>
    options.find(({ value }) => value === code)?.label ?? code;
  const chip = (field: keyof TraderFields, key: string, label: string): TraderFilterChip => ({
    key,
    label,
    field,
  });
  const chips = [
    traderView !== 'all' && chip('traderView', `view-${traderView}`, nameIn(getTraderViews(t), traderView)),
    traderLabel !== 'all' &&
      chip('traderLabel', `label-${traderLabel}`, nameIn(getTraderLabels(t), traderLabel)),
    traderCategory &&
      chip(
        'traderCategory',
        `category-${traderCategory}`,
        CATEGORY_CONFIGS.find(({ id }) => id === traderCategory)?.name ?? traderCategory,
      ),
    minAvgWin !== undefined && chip('minAvgWin', `ev-${minAvgWin}`, formatExpectedValue(minAvgWin, t)),
    minMultiplier !== undefined &&
      chip('minMultiplier', `multiplier-${minMultiplier}`, formatMultiplier(minMultiplier, t)),
    minSharpe !== undefined && chip('minSharpe', `sharpe-${minSharpe}`, formatLeastSharpe(minSharpe, t)),
    minStreak !== undefined && chip('minStreak', `streak-${minStreak}`, formatStreak(minStreak, t)),
    growthType && chip('growthType', `growth-${growthType}`, nameIn(getGrowthTypes(t), growthType)),
    depositTier && chip('depositTier', `deposit-${depositTier}`, nameIn(getDepositTiers(t), depositTier)),
    activeWithin && chip('activeWithin', `active-${activeWithin}`, formatActiveWithin(activeWithin, t)),
    profitableOnly &&
      chip(
        'profitableOnly',
        'profitable-only',
        t('sheets.signalsFilter.quick.profitableOnly', 'Profitable only'),
      ),
    excludeBots &&
      chip('excludeBots', 'exclude-bots', t('sheets.signalsFilter.quick.excludeBots', 'Without bots')),
  ];
  return chips.filter((one) => typeof one === 'object');
}

export const formatExpectedValue = (dollars: number, t: Translate): string =>
  t('sheets.signalsFilter.summary.evTrade', '{{value}} a trade', {
    value: dollars >= 1000 ? `$${(dollars / 1000).toFixed(0)}K+` : `$${dollars}+`,
  });

export const formatMultiplier = (value: number, t: Translate): string =>
  t('sheets.signalsFilter.summary.multiplier', 'Grew {{value}}×', { value });

export const formatLeastSharpe = (value: number, t: Translate): string =>
  t('sheets.signalsFilter.summary.sharpe', 'Sharpe {{value}}+', { value: value.toFixed(1) });

export const formatStreak = (value: number, t: Translate): string =>
  t('sheets.signalsFilter.summary.winStreak', '{{value}}+ wins in a row', { value });

export function formatActiveWithin(span: string, t: Translate): string {
  if (span === '1d') return t('sheets.signalsFilter.activeWithin.oneDay', 'Active today');
  return span === '7d'
    ? t('sheets.signalsFilter.activeWithin.sevenDays', 'Active this week')
    : t('sheets.signalsFilter.activeWithin.thirtyDays', 'Active this month');
}
