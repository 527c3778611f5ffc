import { cloneElement, isValidElement, memo, type ReactNode } from 'react';
import { useTranslation } from '@/ui/language';
import { PredictionMarketFeed, type PredictionMarketFeedProps } from '../feed/PredictionMarketFeed';
import { TRENDING_SOURCE } from '../feed/useMarketFeed';
import { ExploreFeedHeader, type ExploreFeedHeaderProps } from './ExploreFeedHeader';
import { getPredictionModeLabel, type PredictionExploreMode } from './exploreModes';

export interface ExplorePageProps
  extends Omit<PredictionMarketFeedProps, 'category' | 'feedHeader' | 'context'>,
    Pick<ExploreFeedHeaderProps, 'explore' | 'onTune'> {
  mode: PredictionExploreMode;
  hasFirstLayout: boolean;
  /** Stands first in every feed. */
  notices?: ReactNode;
  /** Stands under the topics of every feed. A component gets `enabled` only where it is on screen. */
  topAccessory?: ReactNode;
}

/** One of the feeds side by side. What changes for another one does not draw it again. */
export const ExplorePage = memo(function ExplorePage({
  mode,
  explore,
  hasFirstLayout,
  notices,
  topAccessory,
  onTune,
  ...feed
}: ExplorePageProps) {
  const { t } = useTranslation();
  const { slug, source = TRENDING_SOURCE } = mode;
  return (
    <PredictionMarketFeed
      {...feed}
      category={{ id: slug, source }}
      feedHeader={
        <ExploreFeedHeader
          explore={explore}
          isBrief={!hasFirstLayout}
          notices={notices}
          accessory={withEnabled(topAccessory, feed.isActive && hasFirstLayout)}
          onTune={onTune}
        />
      }
      context={{
        eyebrow: t('tabs.markets', 'Markets'),
        label: getPredictionModeLabel(mode, t) ?? mode.label,
      }}
    />
  );
});

/** A component that is shown in every feed works only in the one on screen. */
const withEnabled = (accessory: ReactNode, enabled: boolean): ReactNode =>
  isValidElement<{ enabled?: boolean }>(accessory) && typeof accessory.type !== 'string'
    ? cloneElement(accessory, { enabled })
    : accessory;
