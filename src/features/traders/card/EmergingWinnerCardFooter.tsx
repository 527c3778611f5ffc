import { type GestureResponderEvent, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { useBookmarksStore } from '@/core/markets/bookmarks/bookmarksStore';
import { Button } from '@/ui/controls/Button';
import { showInfoToast } from '@/ui/feedback/showToast';
import { t as translate, useTranslation } from '@/ui/language';
import { responsiveSize } from '@/ui/layout/responsiveSize';
import { traderBookmarkId } from '../detail/traderBookmark';
import { truncateCardAddress } from './walletCard';

interface EmergingWinnerCardFooterProps {
  walletAddress: string;
  walletLabel?: string;
  traderSkillLevel?: string;
  /** From 0 to 1; absent where nobody has worked it out. */
  traderConfidence?: number;
  activePositionsCount: number;
  lastTradeAt?: unknown;
  traderTradeCount?: number;
  traderEvPerTrade?: number;
  onViewDetails?: () => void;
  /** A press that begins here is not one on the card. */
  onPreventCardPress: (press: GestureResponderEvent) => void;
}

/** Saves a trader, and leads to their page. */
export function EmergingWinnerCardFooter({
  onViewDetails,
  onPreventCardPress,
  ...trader
}: EmergingWinnerCardFooterProps) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  const id = traderBookmarkId(trader.walletAddress);
  const isBookmarked = useBookmarksStore(({ bookmarks }) => Object.hasOwn(bookmarks, id));
  return (
    <View style={styles.row}>
      <Button
        size="extrasmall"
        variant={isBookmarked ? 'softPrimary' : 'ghost'}
        leftIcon={{
          name: isBookmarked ? 'bookmark' : 'bookmark-outline',
          size: responsiveSize(16),
          color: isBookmarked ? colors.primary : colors.secondaryText,
        }}
        accessibilityLabel={
          isBookmarked
            ? t('trader.card.removeBookmark', 'Remove trader bookmark')
            : t('trader.card.bookmark', 'Bookmark trader')
        }
        onPressIn={onPreventCardPress}
        onPress={(press) => {
          onPreventCardPress(press);
          toggleBookmark(trader);
        }}
        testID="trader.card.bookmark"
      />
      <Button
        size="extrasmall"
        variant="ghost"
        boldText
        disabled={!onViewDetails}
        onPressIn={onPreventCardPress}
        onPress={(press) => {
          onPreventCardPress(press);
          onViewDetails?.();
        }}
        style={styles.details}
        testID="trader.card.details"
      >
        {t('trader.card.viewDetails', 'View Details')}
      </Button>
    </View>
  );
}

type SavedTrader = Omit<EmergingWinnerCardFooterProps, 'onViewDetails' | 'onPreventCardPress'>;

function toggleBookmark({ walletAddress, walletLabel, lastTradeAt, ...meta }: SavedTrader): void {
  const { isBookmarked, removeBookmark, toggleBookmark: save } = useBookmarksStore.getState();
  const id = traderBookmarkId(walletAddress);
  if (isBookmarked(id)) {
    removeBookmark(id);
    showInfoToast(
      translate('prediction.traderDetail.toasts.bookmarkRemoved', 'Bookmark removed'),
      OVERLAPPING,
    );
    return;
  }
  save({
    id,
    type: 'trader',
    source: 'prediction',
    slug: walletAddress.toLowerCase(),
    title: truncateCardAddress(walletAddress),
    subtitle: translate('prediction.traderDetail.bookmark.bestTrader', 'Trader'),
    meta: {
      ...meta,
      traderLabel: walletLabel,
      lastTradeAt: typeof lastTradeAt === 'number' ? lastTradeAt : undefined,
    },
  });
  showInfoToast(translate('prediction.traderDetail.toasts.bookmarked', 'Bookmarked'), OVERLAPPING);
}

/** The next card may be marked at once. */
const OVERLAPPING = { overlaps: true } as const;

const styles = StyleSheet.create((theme) => ({
  row: {
    flexDirection: 'row',
    gap: theme.spacing.sm,
    paddingTop: theme.spacing.xs,
    borderTopWidth: StyleSheet.hairlineWidth,
    borderTopColor: theme.colors.border,
  },
  details: { flex: 1 },
}));
