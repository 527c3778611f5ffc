import type { Translate } from '@/ui/language';

const VIEWS = ['overview', 'open', 'closed', 'trades', 'posts'] as const;
type TraderView = (typeof VIEWS)[number];

export const isTraderView = (key: string): key is TraderView => VIEWS.some((view) => view === key);

/** The view that a link asks for. What it calls "highlights" is part of the overview. */
export const readTraderView = (tab: string): TraderView => (isTraderView(tab) ? tab : 'overview');

export const getTraderTabs = (t: Translate): { key: TraderView; label: string }[] => [
  { key: 'overview', label: t('trader.tabs.overview', 'Overview') },
  { key: 'open', label: t('trader.tabs.open', 'Open') },
  { key: 'closed', label: t('trader.tabs.closed', 'Closed') },
  { key: 'trades', label: t('trader.tabs.trades', 'Trades') },
  { key: 'posts', label: t('trader.tabs.posts', 'Posts') },
];
