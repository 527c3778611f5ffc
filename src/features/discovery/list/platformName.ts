import type { Translate } from '@/ui/language';
import type { PlatformFilter } from './filters/filtersStore';

export function getPlatformName(platform: PlatformFilter, t: Translate): string {
  const names: Record<PlatformFilter, string> = {
    all: t('prediction.discovery.platforms.all', 'All venues'),
    polymarket: t('prediction.discovery.platforms.polymarket', 'Polymarket'),
    hyperliquid: t('prediction.discovery.platforms.hyperliquid', 'Hyperliquid'),
  };
  return names[platform];
}
