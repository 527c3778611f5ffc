import { t } from '@/ui/language';
import { withAlpha } from '@/ui/theme/withAlpha';

/** How the activity feeds name and colour what they tell. Icons are names of the Material Design set. */

interface Look {
  label: string;
  icon: string;
  color: string;
}

interface ActivityColors {
  text: string;
  bg: string;
}

const GREY = '#6B7280';

const colorsOf = (text: string): ActivityColors => ({
  text,
  bg: withAlpha(text, 0.15).replaceAll(',', ', '),
});

/** The server may send what this build does not know yet. */
const find = <Value>(table: Record<string, Value>, name: string, other: Value): Value =>
  (Object.hasOwn(table, name) ? table[name] : undefined) ?? other;

const activityLook = (type: string) =>
  find<Look & { emoji: string }>(
    {
      LARGE_TRADE: {
        label: t('trader.activity.largeTrade', 'Large Trade'),
        icon: 'lightning-bolt',
        emoji: '⚡',
        color: '#FBBF24',
      },
      PRICE_MOVE: {
        label: t('trader.activity.priceMove', 'Price Move'),
        icon: 'trending-up',
        emoji: '📈',
        color: '#10B981',
      },
      VOLUME_SPIKE: {
        label: t('trader.activity.volumeSpike', 'Volume Spike'),
        icon: 'fire',
        emoji: '🔥',
        color: '#F97316',
      },
      CLOSING_SOON: {
        label: t('trader.activity.closingSoon', 'Closing Soon'),
        icon: 'clock-outline',
        emoji: '⏰',
        color: '#3B82F6',
      },
      WHALE_ENTRY: {
        label: t('trader.activity.whaleEntry', 'Whale Entry'),
        icon: 'fish',
        emoji: '🐋',
        color: '#06B6D4',
      },
      LARGE_ORDER: {
        label: t('trader.activity.largeOrder', 'Large Order'),
        icon: 'chart-bar',
        emoji: '📊',
        color: '#8B5CF6',
      },
    },
    type,
    { label: t('trader.activity.other', 'Activity'), icon: 'radio', emoji: '📌', color: GREY },
  );

export const getActivityLabel = (type: string): string => activityLook(type).label;
export const getActivityIcon = (type: string): string => activityLook(type).icon;
export const getActivityEmoji = (type: string): string => activityLook(type).emoji;
export const getActivityTypeColor = (type: string): ActivityColors => colorsOf(activityLook(type).color);

export const getSeverityColor = (severity: string): ActivityColors =>
  colorsOf(find({ HIGH: '#EF4444', MEDIUM: '#F59E0B', LOW: '#10B981' }, severity, GREY));

const enrichedLook = (type: string) =>
  find<Look>(
    {
      WHALE_TRADE: { label: t('trader.whale.trade', 'Whale Trade'), icon: 'fish', color: '#06B6D4' },
      MEGA_WHALE: { label: t('trader.whale.mega', 'Mega Whale'), icon: 'fish', color: '#8B5CF6' },
      GIGAWHALE: { label: t('trader.whale.giga', 'Giga Whale'), icon: 'whale', color: '#EC4899' },
      WHALE_ACCUMULATION: {
        label: t('trader.whale.accumulating', 'Accumulating'),
        icon: 'arrow-up-bold-circle',
        color: '#10B981',
      },
      WHALE_DISTRIBUTION: {
        label: t('trader.whale.distributing', 'Distributing'),
        icon: 'arrow-down-bold-circle',
        color: '#EF4444',
      },
      WHALE_REVERSAL: {
        label: t('trader.whale.reversal', 'Reversal'),
        icon: 'swap-horizontal',
        color: '#F59E0B',
      },
      CONTRARIAN_WHALE: {
        label: t('trader.whale.contrarian', 'Contrarian'),
        icon: 'target',
        color: '#3B82F6',
      },
    },
    type,
    { label: t('trader.whale.other', 'Whale Activity'), icon: 'fish', color: GREY },
  );

export const getEnrichedActivityLabel = (type: string): string => enrichedLook(type).label;
export const getEnrichedActivityIcon = (type: string): string => enrichedLook(type).icon;
export const getEnrichedActivityTypeColor = (type: string): ActivityColors =>
  colorsOf(enrichedLook(type).color);

/** What makes a trade worth a look. */
export const getAlphaSignalDisplay = (signal: string): Look =>
  find<Look>(
    {
      VETERAN_ENTRY: { icon: 'medal', label: t('trader.alpha.veteran', 'Veteran'), color: '#F59E0B' },
      HOT_HAND: { icon: 'fire', label: t('trader.alpha.hotHand', 'Hot Hand'), color: '#EF4444' },
      CONTRARIAN: { icon: 'target', label: t('trader.alpha.contrarian', 'Contrarian'), color: '#8B5CF6' },
      CONVICTION_SPIKE: {
        icon: 'trending-up',
        label: t('trader.alpha.conviction', 'High Conviction'),
        color: '#10B981',
      },
      EARLY_MOVER: {
        icon: 'clock-fast',
        label: t('trader.alpha.earlyMover', 'Early Mover'),
        color: '#3B82F6',
      },
      COORDINATED: {
        icon: 'account-group',
        label: t('trader.alpha.coordinated', 'Coordinated'),
        color: '#EC4899',
      },
    },
    signal,
    { icon: 'star', label: signal, color: GREY },
  );

/** How long a wallet has been trading. */
export const getWalletTierDisplay = (tier: string): Look =>
  find<Look>(
    {
      veteran: { icon: 'trophy', label: t('trader.tier.veteran', 'Veteran'), color: '#F59E0B' },
      active: { icon: 'medal', label: t('trader.tier.active', 'Active'), color: '#8B5CF6' },
      casual: { icon: 'account', label: t('trader.tier.casual', 'Casual'), color: GREY },
      new: { icon: 'account-plus', label: t('trader.tier.new', 'New'), color: '#94A3B8' },
    },
    tier,
    { icon: 'account', label: tier, color: GREY },
  );

function alphaBand(score: number): Pick<Look, 'label' | 'color'> {
  if (score >= 80) return { label: t('trader.alpha.elite', 'Elite'), color: '#EC4899' };
  if (score >= 60) return { label: t('trader.alpha.high', 'High'), color: '#F59E0B' };
  if (score >= 40) return { label: t('trader.alpha.medium', 'Medium'), color: '#10B981' };
  return { label: t('trader.alpha.low', 'Low'), color: GREY };
}

export const formatAlphaScore = (score: number): string => alphaBand(score).label;
export const getAlphaScoreColor = (score: number): string => alphaBand(score).color;
