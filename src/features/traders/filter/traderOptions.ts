import type { Translate } from '@/ui/language';
import type { SignalsFilterOption } from './signalOptions';
import type { SignalsFilterPreset } from './signalsFilter';

type Codes = SignalsFilterOption<string>[];

/** Which list of traders is shown. */
export const getTraderViews = (t: Translate): Codes => [
  { value: 'all', label: t('sheets.signalsFilter.traderViews.all', 'All traders') },
  { value: 'hot_hands', label: t('sheets.signalsFilter.traderViews.hot_hands', 'Hot hands') },
  { value: 'emerging', label: t('sheets.signalsFilter.traderViews.emerging', 'Emerging') },
  { value: 'current_pnl', label: t('sheets.signalsFilter.traderViews.current_pnl', 'Open profit') },
];

export const getTraderLabels = (t: Translate): Codes => [
  { value: 'all', label: t('sheets.signalsFilter.traderLabels.all', 'Any record') },
  { value: 'winner', label: t('sheets.signalsFilter.traderLabels.winner', 'Winning') },
  { value: 'neutral', label: t('sheets.signalsFilter.traderLabels.neutral', 'Even') },
  { value: 'loser', label: t('sheets.signalsFilter.traderLabels.loser', 'Losing') },
];

export const getGrowthTypes = (t: Translate): Codes => [
  { value: 'organic_grower', label: t('sheets.signalsFilter.growthTypes.organic_grower', 'Steady grower') },
  {
    value: 'whale_compounder',
    label: t('sheets.signalsFilter.growthTypes.whale_compounder', 'Whale'),
  },
  { value: 'lucky_degen', label: t('sheets.signalsFilter.growthTypes.lucky_degen', 'Long shots') },
  { value: 'systematic', label: t('sheets.signalsFilter.growthTypes.systematic', 'Systematic') },
];

export const getDepositTiers = (t: Translate): Codes => [
  { value: 'small', label: t('sheets.signalsFilter.depositTiers.small', 'Small') },
  { value: 'medium', label: t('sheets.signalsFilter.depositTiers.medium', 'Medium') },
  { value: 'large', label: t('sheets.signalsFilter.depositTiers.large', 'Large') },
  { value: 'whale', label: t('sheets.signalsFilter.depositTiers.whale', 'Whale') },
];

/** The backend knows these by their ids, and narrows by them too. */
export const getTraderPresets = (t: Translate): SignalsFilterPreset[] => [
  {
    id: 'steady-hands',
    name: t('sheets.signalsFilter.presets.steadyHands', 'Steady hands'),
    tagline: t('sheets.signalsFilter.presets.steadyHandsAbout', 'Results that hardly swing'),
    icon: 'shield-check',
    filters: { minSharpe: 1.3, profitableOnly: true, excludeBots: true },
  },
  {
    id: 'on-a-run',
    name: t('sheets.signalsFilter.presets.onARun', 'On a run'),
    tagline: t('sheets.signalsFilter.presets.onARunAbout', 'Right three times in a row'),
    icon: 'fire',
    filters: { minStreak: 3, activeWithin: '7d' },
  },
  {
    id: 'growing',
    name: t('sheets.signalsFilter.presets.growing', 'Growing'),
    tagline: t('sheets.signalsFilter.presets.growingAbout', 'Made a tenth more of what they brought'),
    icon: 'sprout',
    filters: { minMultiplier: 1.1, profitableOnly: true },
  },
];
