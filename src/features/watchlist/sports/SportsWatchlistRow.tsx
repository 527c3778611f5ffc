import { useUnistyles } from 'react-native-unistyles';
import { getSportsWatchlistLogos } from '@/features/sports/watchedGames';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { GesturePressable } from '@/ui/gestures/GesturePressable';
import { useTranslation } from '@/ui/language';
import { responsiveSize } from '@/ui/layout/responsiveSize';
import { SavedCard } from '../rows/SavedCard';
import { SwipeableSavedItem } from '../rows/SwipeableSavedItem';
import { SportsTile } from './GameThumbnail';
import { StatusPill } from './StatusPill';
import type { SportsWatchlistItem } from './sportsItems';

interface SportsWatchlistRowProps {
  item: SportsWatchlistItem;
  onPress: () => void;
  onRemove: () => void;
  hasSwipeHint: boolean;
  onSwipeHintComplete: () => void;
}

/** A saved game or a followed league. */
export function SportsWatchlistRow({
  item,
  onPress,
  onRemove,
  hasSwipeHint,
  onSwipeHintComplete,
}: SportsWatchlistRowProps) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  const isGame = item.kind === 'event';
  const logos = isGame ? getSportsWatchlistLogos(item.bookmark) : undefined;
  const { title } = item;
  return (
    <SwipeableSavedItem
      title={title}
      onRemove={onRemove}
      autoSwipeHint={hasSwipeHint}
      onAutoSwipeHintComplete={onSwipeHintComplete}
    >
      <SavedCard
        leading={<SportsTile item={item} homeLogo={logos?.home} awayLogo={logos?.away} />}
        title={title}
        badge={isGame && <StatusPill item={item} />}
        subtitle={item.subtitle}
        detail={(isGame && item.score) || item.meta}
        onPress={onPress}
        accessibilityLabel={title}
        testID={`prediction.watchlist.item.${item.id}`}
        trailing={
          <GesturePressable
            accessibilityRole="button"
            accessibilityLabel={t('prediction.watchlist.removeItem', 'Remove {{title}}', { title })}
            onPress={onRemove}
            testID="prediction.watchlist.removeInline"
            style={REMOVE}
          >
            <NativeIcon
              family="MaterialCommunityIcons"
              name="bookmark-remove-outline"
              size={responsiveSize(19)}
              color={colors.secondaryText}
            />
          </GesturePressable>
        }
      />
    </SwipeableSavedItem>
  );
}

/** Plain, as pressables within gestures take it. */
const REMOVE = { width: 48, height: 48, alignItems: 'center', justifyContent: 'center' } as const;
