import type { Translate } from '@/ui/language';
import type { AlphaSignal, EnrichedActivityType, WalletTier } from '../activity/activityStream';

/** One choice of the filter. Without a value it narrows nothing. */
export interface SignalsFilterOption<Value = string | undefined> {
  value: Value;
  label: string;
  /** A name of the Material Design set. */
  icon?: string;
}

export const getActivityTypes = (t: Translate): SignalsFilterOption<EnrichedActivityType>[] => [
  { value: 'WHALE_TRADE', label: t('sheets.signalsFilter.activityTypes.WHALE_TRADE', 'Whale trade') },
  { value: 'MEGA_WHALE', label: t('sheets.signalsFilter.activityTypes.MEGA_WHALE', 'Mega whale') },
  { value: 'GIGAWHALE', label: t('sheets.signalsFilter.activityTypes.GIGAWHALE', 'Giga whale') },
  {
    value: 'WHALE_ACCUMULATION',
    label: t('sheets.signalsFilter.activityTypes.WHALE_ACCUMULATION', 'Buying more'),
  },
  {
    value: 'WHALE_DISTRIBUTION',
    label: t('sheets.signalsFilter.activityTypes.WHALE_DISTRIBUTION', 'Selling off'),
  },
  {
    value: 'WHALE_REVERSAL',
    label: t('sheets.signalsFilter.activityTypes.WHALE_REVERSAL', 'Changing sides'),
  },
  {
    value: 'CONTRARIAN_WHALE',
    label: t('sheets.signalsFilter.activityTypes.CONTRARIAN_WHALE', 'Against the crowd'),
  },
];

export const getTraderTiers = (t: Translate): SignalsFilterOption<WalletTier>[] => [
  { value: 'veteran', label: t('sheets.signalsFilter.tiers.veteran', 'Veteran'), icon: 'medal' },
  { value: 'active', label: t('sheets.signalsFilter.tiers.active', 'Active'), icon: 'run-fast' },
  { value: 'casual', label: t('sheets.signalsFilter.tiers.casual', 'Casual'), icon: 'account' },
  { value: 'new', label: t('sheets.signalsFilter.tiers.new', 'New'), icon: 'account-plus' },
];

export const getTimeRanges = (t: Translate): SignalsFilterOption[] => [
  { value: undefined, label: t('sheets.signalsFilter.common.all', 'All') },
  ...['1h', '6h', '24h', '7d'].map((range) => ({ value: range, label: range })),
];

export const getPositionSizes = (t: Translate): SignalsFilterOption<number | undefined>[] => [
  { value: undefined, label: t('sheets.signalsFilter.common.all', 'All') },
  { value: 1000, label: '$1K+' },
  { value: 2500, label: '$2.5K+' },
  { value: 5000, label: '$5K+' },
  { value: 10_000, label: '$10K+' },
];

export const getAlphaScores = (t: Translate): SignalsFilterOption<number | undefined>[] => [
  { value: undefined, label: t('sheets.signalsFilter.alphaScores.all', 'Any score') },
  { value: 50, label: t('sheets.signalsFilter.alphaScores.50', '50+') },
  { value: 70, label: t('sheets.signalsFilter.alphaScores.70', '70+') },
  { value: 85, label: t('sheets.signalsFilter.alphaScores.85', '85+') },
];

export const getAlphaSignals = (t: Translate): SignalsFilterOption<AlphaSignal>[] => [
  {
    value: 'VETERAN_ENTRY',
    label: t('sheets.signalsFilter.alphaSignals.VETERAN_ENTRY', 'Veteran enters'),
    icon: 'medal',
  },
  { value: 'HOT_HAND', label: t('sheets.signalsFilter.alphaSignals.HOT_HAND', 'Hot hand'), icon: 'fire' },
  {
    value: 'CONTRARIAN',
    label: t('sheets.signalsFilter.alphaSignals.CONTRARIAN', 'Contrarian'),
    icon: 'swap-horizontal',
  },
  {
    value: 'CONVICTION_SPIKE',
    label: t('sheets.signalsFilter.alphaSignals.CONVICTION_SPIKE', 'Large for them'),
    icon: 'trending-up',
  },
  {
    value: 'EARLY_MOVER',
    label: t('sheets.signalsFilter.alphaSignals.EARLY_MOVER', 'Early mover'),
    icon: 'clock-fast',
  },
  {
    value: 'COORDINATED',
    label: t('sheets.signalsFilter.alphaSignals.COORDINATED', 'Several at once'),
    icon: 'account-group',
  },
];
