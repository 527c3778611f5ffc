import type { Translate } from '@/ui/language';

export type DiscoveryTabKey = 'markets' | 'best-traders';

interface DiscoveryTab {
  key: DiscoveryTabKey;
  label: string;
}

/** The sections of the discovery view, labelled by their keys. Screens show `getDiscoveryTabs`. */
export const DISCOVERY_TABS: readonly DiscoveryTab[] = [
  { key: 'markets', label: 'markets' },
  { key: 'best-traders', label: 'best-traders' },
];

interface TabChoice {
  includeTraders?: boolean;
}

const offeredTabs = ({ includeTraders = true }: TabChoice = {}) =>
  DISCOVERY_TABS.filter(({ key }) => includeTraders || key !== 'best-traders');

export function isDiscoveryTabKey(
  value: string | null | undefined,
  choice?: TabChoice,
): value is DiscoveryTabKey {
  return offeredTabs(choice).some(({ key }) => key === value);
}

export function getDiscoveryTabs(t: Translate, choice?: TabChoice): DiscoveryTab[] {
  const labels: Record<DiscoveryTabKey, string> = {
    markets: t('prediction.discovery.tabs.markets', 'Markets'),
    'best-traders': t('prediction.discovery.tabs.traders', 'Traders'),
  };
  return offeredTabs(choice).map(({ key }) => ({ key, label: labels[key] }));
}
