import type { GlobalDestination } from '@/frame/tabs/destinations';
import type { Translate } from '@/ui/language';

/** What each tab is called, in the bar and as a page. */
export const nameTabs = (t: Translate): Readonly<Record<GlobalDestination, string>> => ({
  markets: t('tabs.markets', 'Markets'),
  'up-down': t('tabs.upDown', 'Up/Down'),
  sports: t('tabs.sports', 'Sports'),
  feed: t('tabs.feed', 'Social'),
  portfolio: t('tabs.portfolio', 'Portfolio'),
});
