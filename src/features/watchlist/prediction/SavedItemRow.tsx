import type { ReactNode } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { type BookmarkEntry, useBookmarksStore } from '@/core/markets/bookmarks/bookmarksStore';
import { useMinute } from '@/core/markets/useMinute';
import { readText } from '@/core/records';
import type { UpOrDownAssetGroup } from '@/core/rounds/round';
import { serverNow } from '@/core/serverClock';
import { buildSeriesBookmark } from '@/features/rounds/list/useUpOrDownBookmarks';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { responsiveSize } from '@/ui/layout/responsiveSize';
import { withAlpha } from '@/ui/theme/withAlpha';
import { SavedCard, Thumbnail } from '../rows/SavedCard';
import { SwipeableSavedItem } from '../rows/SwipeableSavedItem';
import { findRunningRound, getWatchlistOpener, isRoundSeries } from './savedRoutes';

interface SavedItemRowProps {
  bookmark: BookmarkEntry;
  /** In place of the line that was saved with it. */
  subtitle?: string;
  /** A control of its own at the end of the row. */
  trailing?: ReactNode;
  /** The quick rounds that run now. */
  rounds?: readonly UpOrDownAssetGroup[];
}

/** A saved item by what was stored of it. A swipe removes it. */
export function SavedItemRow({ bookmark, rounds, subtitle, trailing }: SavedItemRowProps) {
  const { id, type, title, imageUrl } = bookmark;
  const isCategory = type === 'category';
  const now = useMinute();
  return (
    <SwipeableSavedItem title={title} onRemove={() => useBookmarksStore.getState().removeBookmark(id)}>
      <SavedCard
        leading={isCategory ? <CategoryBubble bookmark={bookmark} /> : <Thumbnail url={imageUrl} />}
        title={title}
        titleLines={isCategory ? 1 : 2}
        subtitle={subtitle ?? describeSaved(bookmark, rounds, now)}
        subtitleLines={isCategory ? 2 : 1}
        onPress={getWatchlistOpener(bookmark, rounds, now)}
        trailing={trailing}
        testID={`prediction.watchlist.item.${id}`}
      />
    </SwipeableSavedItem>
  );
}

/** The price that was stored with a series was the target of a round that is over: the present one's counts. */
export function describeSaved(
  { subtitle, meta }: BookmarkEntry,
  rounds: SavedItemRowProps['rounds'],
  now = serverNow(),
): string | undefined {
  if (!meta || !isRoundSeries(meta)) return subtitle;
  const round = findRunningRound(meta, rounds, now);
  return round ? buildSeriesBookmark(round).subtitle : undefined;
}

function CategoryBubble({ bookmark: { meta } }: { bookmark: BookmarkEntry }) {
  const { colors } = useUnistyles().theme;
  const color = readText(meta?.categoryColor);
  return (
    <View style={[styles.bubble, color !== undefined && { backgroundColor: withAlpha(color, 0x24 / 255) }]}>
      <NativeIcon
        name={readText(meta?.categoryIcon) ?? 'albums-outline'}
        size={responsiveSize(20)}
        color={color ?? colors.primary}
      />
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  bubble: {
    width: responsiveSize(48),
    height: responsiveSize(48),
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: theme.radius.full,
    backgroundColor: theme.colors.surface2,
  },
}));
