import { useEffect, useRef, useState } from 'react';
import type { FeedRow } from './feedRows';

const NONE: ReadonlySet<string> = new Set();

/** So long a row must stay where it can be seen. Rows that only fly past ask for nothing. */
export const SETTLE_MS = 250;
export const VIEWABILITY = { itemVisiblePercentThreshold: 50, minimumViewTime: SETTLE_MS };

/** Which posts are on screen: the same set for as long as they are the same. */
export function useVisiblePosts(rows: readonly FeedRow[]) {
  const [visibleIds, setVisibleIds] = useState(NONE);
  const places = useRef<readonly (number | null)[]>([]);
  // The list tells which places are on screen, and says nothing when other posts take them.
  const follow = () => {
    const ids = places.current.flatMap((place) => {
      const row = rows[place ?? -1];
      return row?.kind === 'nuvra_post' ? [row.post.id] : [];
    });
    setVisibleIds((known) =>
      known.size === ids.length && ids.every((id) => known.has(id)) ? known : new Set(ids),
    );
  };
  useEffect(follow);
  return {
    visibleIds,
    onViewableItemsChanged({ viewableItems }: { viewableItems: { index: number | null }[] }) {
      places.current = viewableItems.map(({ index }) => index);
      follow();
    },
  };
}
