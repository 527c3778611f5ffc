import type { Translate } from '@/ui/language';

/** What the boards can be narrowed by, in the order in which it is offered. */

export const getBoardCategories = (t: Translate) => [
  { value: 'OVERALL', label: t('social.analysts.category.overall', 'Overall') },
  { value: 'POLITICS', label: t('social.analysts.category.politics', 'Politics') },
  { value: 'SPORTS', label: t('social.analysts.category.sports', 'Sports') },
  { value: 'CRYPTO', label: t('social.analysts.category.crypto', 'Crypto') },
  { value: 'CULTURE', label: t('social.analysts.category.culture', 'Culture') },
  { value: 'MENTIONS', label: t('social.analysts.category.mentions', 'Mentions') },
  { value: 'WEATHER', label: t('social.analysts.category.weather', 'Weather') },
  { value: 'ECONOMICS', label: t('social.analysts.category.economics', 'Economics') },
  { value: 'TECH', label: t('social.analysts.category.tech', 'Tech') },
  { value: 'FINANCE', label: t('social.analysts.category.finance', 'Finance') },
];

export type BoardPeriod = 'DAY' | 'WEEK' | 'MONTH' | 'ALL';

export const getBoardPeriods = (t: Translate): { value: BoardPeriod; label: string }[] => [
  { value: 'DAY', label: t('social.boards.period.day', '1D') },
  { value: 'WEEK', label: t('social.boards.period.week', '1W') },
  { value: 'MONTH', label: t('social.boards.period.month', '1M') },
  { value: 'ALL', label: t('social.boards.period.all', 'All') },
];

export type BoardOrder = 'PNL' | 'VOL';

export const getBoardOrders = (t: Translate): { value: BoardOrder; label: string }[] => [
  { value: 'PNL', label: t('social.boards.order.pnl', 'P&L') },
  { value: 'VOL', label: t('social.boards.order.volume', 'Volume') },
];
