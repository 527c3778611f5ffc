import { memo } from 'react';
import { View } from 'react-native';
import { SocialFeedCard } from '@/features/posts/card/SocialFeedCard';
import { feedRowStyles } from './feedRowStyles';
import type { FeedRow } from './feedRows';
import { MoreToExplore } from './MoreToExplore';
import { SocialPolymarketActivityCard } from './SocialPolymarketActivityCard';

interface TimelineRowProps {
  row: FeedRow;
  /** The row is on screen. */
  isShown: boolean;
}

/** One row of the feed. It is drawn again only when something about it changes. */
export const TimelineRow = memo(function TimelineRow({ row, isShown }: TimelineRowProps) {
  return (
    <View style={feedRowStyles.row} testID={`social.feed.row.${row.id}`}>
      {row.kind === 'nuvra_post' && <SocialFeedCard post={row.post} isActive={isShown} />}
      {row.kind === 'polymarket_activity' && <SocialPolymarketActivityCard activity={row.activity} />}
      {row.kind === 'more_to_explore' && <MoreToExplore isActive={isShown} />}
    </View>
  );
});
