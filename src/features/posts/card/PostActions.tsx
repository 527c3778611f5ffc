import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import type { SocialPost } from '@/core/social/records/postRecords';
import { tellReactionFailed } from '@/features/chat/room/stanceChange';
import { StanceReactionBar } from '@/features/chat/StanceReactionBar';
import { openSocialPost } from '@/frame/routes/socialRoutes';
import { Button } from '@/ui/controls/Button';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { useTranslation } from '@/ui/language';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';
import { tabularFigures } from '@/ui/text/tabularFigures';
import { canTail } from '../postModel';
import { isSale } from './marketTexts';
import type { ShownMarket } from './sharedTrade';
import { usePostActions } from './usePostActions';

interface PostActionsProps {
  /** With what its market does now. */
  post: SocialPost;
  market: ShownMarket;
  compact: boolean;
}

export function PostActions({ post, market, compact }: PostActionsProps) {
  const { t } = useTranslation();
  const { canAct, tail, share, changeStance, askToReact } = usePostActions(post, market);
  const { metrics, viewerActions } = post;
  const name = market.outcome || t('social.post.thesis', 'thesis');
  const openDiscussion = () => openSocialPost(post.id, { entry: 'feed_post' });
  return (
    <View style={styles.row}>
      <StanceReactionBar
        key={post.id}
        counts={metrics.reactions}
        viewerReaction={viewerActions.reaction}
        canReact={canAct}
        onChange={changeStance}
        onRequireAuth={askToReact}
        onError={tellReactionFailed}
        compact={compact}
        inline
      />
      <QuietAction
        label={t('social.feed.actions.comments', 'Comments')}
        icon="chatbubble-outline"
        count={metrics.comments}
        onPress={openDiscussion}
        testID="social.feed.post.discussion"
      />
      <QuietAction
        label={t('social.feed.actions.share', 'Share')}
        icon="share-outline"
        count={metrics.shares}
        onPress={() => void share()}
        testID="social.feed.post.share"
      />
      <View style={styles.trade}>
        {isSale(post) ? (
          <Button
            variant="secondary"
            size="extrasmall"
            accessibilityLabel={t('social.post.viewSale', 'View sale')}
            accessibilityHint={t(
              'social.post.viewSaleHint',
              'Opens this trader’s historical sale and discussion.',
            )}
            onPress={openDiscussion}
            testID="social.feed.post.sale"
          >
            {t('social.post.viewSale', 'View sale')}
          </Button>
        ) : (
          canTail(post) && (
            <Button
              size="extrasmall"
              accessibilityLabel={
                viewerActions.hasTailed
                  ? t('social.post.tailAgainLabel', 'Trade again from {{name}} trade', { name })
                  : t('social.post.tailLabel', 'Tail {{name}} trade', { name })
              }
              accessibilityHint={t(
                'social.post.tailHint',
                'Review one trade at current terms. Edit the amount before confirming.',
              )}
              onPress={tail}
              testID="social.feed.post.tail"
              style={styles.tail}
            >
              {viewerActions.hasTailed
                ? t('social.post.tailAgain', 'Trade again')
                : t('social.post.tail', 'Tail')}
            </Button>
          )
        )}
      </View>
    </View>
  );
}

interface QuietActionProps {
  label: string;
  icon: string;
  count: number;
  onPress: () => void;
  testID: string;
}

function QuietAction({ label, icon, count, onPress, testID }: QuietActionProps) {
  const { colors } = useUnistyles().theme;
  return (
    <MotionPressable
      accessibilityRole="button"
      accessibilityLabel={label}
      onPress={onPress}
      testID={testID}
      style={styles.quiet}
    >
      <NativeIcon name={icon} size={18} color={colors.secondaryText} />
      {count > 0 && (
        <Text variant="caption" color="primary" fontWeight="medium" style={tabularFigures}>
          {count}
        </Text>
      )}
    </MotionPressable>
  );
}

const styles = StyleSheet.create((theme) => ({
  // The first icon stands under the card's edge.
  row: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', marginLeft: -theme.spacing.md },
  quiet: {
    minWidth: theme.layout.controlMinHeight,
    minHeight: theme.layout.controlMinHeight,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: theme.spacing.xs,
    paddingHorizontal: theme.spacing.sm,
  },
  trade: { marginLeft: 'auto' },
  tail: { minWidth: theme.layout.quoteMinWidth },
}));
