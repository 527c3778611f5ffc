import type { SocialPost } from '@/core/social/records/postRecords';
import { hubGame, sportsMarket } from '@/core/sports/hubGame.fixture';
import { StanceReactionBar } from '@/features/chat/StanceReactionBar';
import { SocialProfileRow } from '@/features/people/SocialProfileRow';
import { XIdentityBadge } from '@/features/people/XIdentityBadge';
import { Surface } from '@/ui/display/Surface';
import { Specimen } from '@/ui/gallery/Specimen';
import { socialPost, socialProfile } from '../postSample.fixture';
import { SocialFeedCard } from './SocialFeedCard';
import { SocialFeedMarketCard } from './SocialFeedMarketCard';

/** Posts of another venue, so that the gallery asks for no prices. */
const venue = { platform: 'kalshi', category: 'Weather', endDate: '2027-03-05T12:00:00Z' };
const samples: readonly (readonly [name: string, post: SocialPost])[] = [
  [
    'A trade that can be tailed',
    socialPost({
      commentary: 'The long forecast is wetter than the market thinks.',
      marketRef: venue,
      metrics: { tails: 1234, comments: 4, shares: 2, reactions: { helpful: 12, challenge: 3 } },
    }),
  ],
  [
    'A sale, one’s own and private',
    socialPost({
      visibility: 'private',
      author: { viewerRelationship: { isSelf: true, isFollowing: false } },
      viewerActions: { canEditVisibility: true },
      tradeRef: { action: 'SELL', side: 'NO' },
      tradeCard: { outcomeLabel: 'No', price: 63 },
      marketRef: venue,
    }),
  ],
  [
    'Won',
    socialPost({
      marketRef: { ...venue, winningOutcome: 'Yes', isResolved: true, resolvedAt: '2026-03-05T12:00:00Z' },
    }),
  ],
  [
    'Shared for context',
    socialPost({
      postType: 'market_thesis',
      thesisType: 'context_only',
      commentary: 'Read the rules before you trade this: they decide more than the headline.',
      tradeRef: null,
      tradeCard: null,
      marketRef: venue,
    }),
  ],
];

const game = hubGame({
  live: true,
  period: 'q3 - 5:32',
  score: { home: 71, away: 68 },
  markets: [sportsMarket('m', { groupItemTitle: 'Los Angeles Lakers' })],
});
const aboutGame = {
  post: socialPost({
    tradeRef: { conditionId: '0xm' },
    marketRef: { title: 'Los Angeles Lakers vs. Boston Celtics' },
  }),
  game,
  entryProbability: 0.55,
  currentProbability: 0.62,
  currentPriceLoading: false,
  outcomeResult: null,
  statusLabel: null,
  sideColor: '#FDB927',
};

const keep = async () => ({ counts: { helpful: 4, challenge: 1 }, viewerReaction: 'helpful' as const });
const ignore = () => undefined;

/** What the social tab is made of, in the gallery. */
export function PostPieces() {
  return (
    <>
      {samples.map(([name, post]) => (
        <Specimen key={name} name={name}>
          <SocialFeedCard post={post} />
        </Specimen>
      ))}
      <Specimen name="Markets about a game, whole and in brief">
        <Surface padding="standard">
          <SocialFeedMarketCard {...aboutGame} />
        </Surface>
        <Surface padding="standard">
          <SocialFeedMarketCard {...aboutGame} summary />
        </Surface>
      </Specimen>
      <Specimen name="Stances">
        <StanceReactionBar
          counts={{ helpful: 3, challenge: 1 }}
          viewerReaction="challenge"
          canReact
          onChange={keep}
        />
      </Specimen>
      <Specimen name="Traders in a list">
        <SocialProfileRow profile={socialProfile()} onPress={ignore} onFollowPress={ignore} />
        <SocialProfileRow
          profile={socialProfile({
            displayName: '',
            username: '',
            bio: 'Weather and elections.',
            followerCount: 12345,
            viewerRelationship: { isSelf: false, isFollowing: true },
          })}
          onPress={ignore}
          onFollowPress={ignore}
          showBio
        />
        <XIdentityBadge username="@ada_lund" prefix="X" />
      </Specimen>
    </>
  );
}
