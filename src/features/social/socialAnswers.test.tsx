import { deliverDigest } from '@sandbox/services/social/digest.ts';
import { beyond, findAnswerCosts, NOTHING } from '@test/altered';
import { startTestApp } from '@test/testApp';
import { describePublicTrade } from '@/core/social/follows/publicTradeText';
import { guildApi } from '@/core/social/guilds/guildApi';
import type { SocialPost } from '@/core/social/records/postRecords';
import { getSocialAccessToken, socialApi } from '@/core/social/socialClient';
import { DigestItemCard } from '@/features/digest/delivery/DigestItemCard';
import { GuildArenaCard } from '@/features/guilds/arena/GuildArenaCard';
import { GuildDirectoryRow } from '@/features/guilds/arena/GuildDirectoryRow';
import { GuildMemberRow } from '@/features/guilds/pieces/GuildMemberRow';
import { SocialProfileRow } from '@/features/people/SocialProfileRow';
import { getActivityState, getActivitySummary } from '@/features/posts/activity/activityTexts';
import { getSocialFeedMarketAccessibilityLabel } from '@/features/posts/card/marketTexts';
import { PickLine } from '@/features/posts/card/PickLine';
import { getEntryProbability } from '@/features/posts/card/postTexts';
import { SocialFeedMarketCard } from '@/features/posts/card/SocialFeedMarketCard';
import {
  buildPredictionBuyPayloadFromSocialPost,
  getSocialPostOutcomeResult,
  getSocialPostStatusLabel,
} from '@/features/posts/postModel';
import { AccountStanding } from '@/features/settings/account/AccountStanding';
import { TopAnalystRow } from '@/features/traders/boards/analysts/TopAnalystRow';
import { ViewerQualificationCard } from '@/features/traders/boards/analysts/ViewerQualificationCard';
import { FollowedWalletRow } from '@/features/traders/boards/following/FollowedWalletRow';
import { NuvraTraderRow } from '@/features/traders/boards/nuvra/NuvraTraderRow';
import { buildPublicRecordHeroEvidence, getHeroHeadline } from '@/features/traders/detail/heroEvidence';
import { RecordMetricRow } from '@/features/traders/publicRecord/RecordMetricRow';
import { t } from '@/ui/language';
import { getCoverageLabel, getDirectionLabel } from './catalysts/catalystTexts';
import { MilestoneRow } from './contributions/MilestoneRow';
import { SocialProfileAbout } from './profile/SocialProfileAbout';
import { SocialProfileHero } from './profile/SocialProfileHero';

const ignore = () => undefined;

function drawPost(post: SocialPost | undefined) {
  if (!post) return '';
  const figures = {
    post,
    entryProbability: getEntryProbability(post),
    currentPriceLoading: false,
    outcomeResult: getSocialPostOutcomeResult(post),
    statusLabel: getSocialPostStatusLabel(post),
  };
  const outcome = post.tradeCard?.outcomeLabel ?? '';
  return [
    <SocialFeedMarketCard key="card" {...figures} game={null} sideColor="red" />,
    <SocialFeedMarketCard key="brief" {...figures} game={null} sideColor="red" summary />,
    <PickLine key="pick" post={post} outcome={outcome} result={figures.outcomeResult} sideColor="red" />,
    [getActivitySummary(post), getActivityState(post), getSocialFeedMarketAccessibilityLabel(figures)],
    buildPredictionBuyPayloadFromSocialPost(post),
  ];
}

/** Somebody who follows a trader and a wallet, and what there is to read for them. */
async function start() {
  const { sandbox, person } = await startTestApp();
  const token = await getSocialAccessToken();
  const { entries } = await socialApi.getNuvraTraderLeaderboard(token, BOARD);
  const { guilds } = await guildApi.browse();
  const [trader] = entries;
  const [clan] = guilds;
  if (!trader || !clan) throw new Error('The sandbox has nobody');
  const { id: profileId, walletAddress } = trader.profile;
  await socialApi.followProfile(token, profileId);
  await socialApi.followExternalPolymarketTrader(token, walletAddress);
  return { token, profileId, walletAddress, clanId: clan.id, digestId: deliverDigest(sandbox, person).id };
}
type World = Awaited<ReturnType<typeof start>>;

const BOARD = { timePeriod: 'ALL', orderBy: 'PNL', limit: 3, offset: 0 } as const;

/** Answers of one kind: how they are read, what is drawn of them, and which fields cost all of it, or a record. */
const kind = <Answer,>(
  name: string,
  read: (world: World) => Promise<Answer>,
  draw: (answer: Answer) => unknown,
  all: string[],
  record: string[] = [],
) => [name, (world: World) => findAnswerCosts(() => read(world), draw), { all, record }] as const;

const KINDS = [
  kind(
    'posts',
    ({ token }) => socialApi.getFeed(token, { scope: 'trending' }),
    ({ posts }) => drawPost(posts[0]),
    ['data.posts'],
    [
      'data.posts[0].id',
      'data.posts[0].author.id',
      'data.posts[0].author.guild.id',
      'data.posts[0].tradeRef.action',
      'data.suggestedProfiles[0].id',
      'data.suggestedProfiles[0].guild.id',
    ],
  ),
  kind(
    'catalysts',
    ({ token }) => socialApi.getCatalysts(token),
    ({ catalysts: [first] }) => first && [getDirectionLabel(first), getCoverageLabel(first)],
    ['data.catalysts'],
    ['data.catalysts[0].id', 'data.catalysts[0].headline', 'data.catalysts[0].market'],
  ),
  kind(
    'a profile',
    ({ token, profileId }) => socialApi.getProfile(token, profileId),
    (profile) => [
      <SocialProfileRow key="row" profile={profile} onPress={ignore} onFollowPress={ignore} showBio />,
      <SocialProfileHero
        key="hero"
        profile={profile}
        safeAreaTop={0}
        onFollowPress={ignore}
        followingPending={false}
        followError={false}
      />,
      <SocialProfileAbout key="about" profile={profile} />,
      <AccountStanding key="standing" profile={profile} />,
    ],
    ['data.id'],
  ),
  kind(
    'a public record',
    ({ walletAddress }) => socialApi.getPolymarketPublicRecord(walletAddress, 'ALL'),
    (record) => [
      ...Object.values(record.metrics).map((metric) => (
        <RecordMetricRow
          key={metric.key}
          metric={metric}
          observedAt={record.freshness.observedAt}
          isFirst
          embedded={false}
        />
      )),
      getHeroHeadline(buildPublicRecordHeroEvidence(record, undefined), record, 'ALL', t),
    ],
    ['data.metrics'],
    ['data.metrics.hitRate.sample.observed', 'data.metrics.calibration.sample.observed'],
  ),
  kind(
    'the traders’ board',
    ({ token }) => socialApi.getNuvraTraderLeaderboard(token, BOARD),
    ({ entries: [first] }) =>
      first && <NuvraTraderRow entry={first} amount={first.pnlUsd} onPress={ignore} />,
    ['data.entries'],
    ['data.entries[0].rank', 'data.entries[0].profile.id', 'data.entries[0].profile.guild.id'],
  ),
  kind(
    'the analysts’ board',
    ({ token }) =>
      socialApi.getAnalystLeaderboard(token, { timeframe: 'ALL', category: 'OVERALL', excludeBots: false }),
    ({ entries: [first], viewer }) => [
      first && (
        <TopAnalystRow key="row" entry={first} onOpen={ignore} onFollow={ignore} isFollowPending={false} />
      ),
      <ViewerQualificationCard key="viewer" viewer={viewer ?? undefined} />,
    ],
    ['data.entries'],
    [
      'data.entries[0].rank',
      'data.entries[0].profile.id',
      'data.entries[0].profile.guild.id',
      'data.viewer.state',
    ],
  ),
  kind(
    'followed wallets',
    ({ token }) => socialApi.listExternalPolymarketFollowingLeaderboard(token),
    ([first]) =>
      first && (
        <FollowedWalletRow
          trader={first}
          isUnfollowDisabled={false}
          onUnfollow={ignore}
          areAlertsDisabled={false}
          onAlertChange={ignore}
        />
      ),
    // Of the only one, nothing is left.
    ['data[0].walletAddress'],
    ['data[0].officialRank.rank'],
  ),
  kind(
    'what followed wallets trade',
    ({ token }) => socialApi.listExternalPolymarketActivity(token),
    ({ activities: [first] }) => first && describePublicTrade(first),
    ['data.activities'],
    ['data.activities[0].id', 'data.activities[0].walletAddress', 'data.activities[0].trade.side'],
  ),
  kind(
    'a morning digest',
    ({ token, digestId }) => socialApi.getDigestDelivery(token, digestId),
    ({ delivery }) =>
      delivery.items.map((item) => <DigestItemCard key={item.id} item={item} onOpen={ignore} />),
    ['data.delivery.id', 'data.delivery.items'],
    ['data.delivery.items[0].id', 'data.delivery.items[0].title', 'data.delivery.items[0].actions[0].route'],
  ),
  kind('its settings', ({ token }) => socialApi.getDigestPreferences(token, 'UTC'), ignore, [
    'data.preference.revision',
    'data.preference.enabled',
    'data.preference.deliveryMinutes',
  ]),
  kind(
    'contributions',
    ({ token }) => socialApi.getSocialXpProgress(token),
    ({ milestones: [first] }) => first && <MilestoneRow milestone={first} />,
    ['data.milestones'],
    ['data.milestones[0].key', 'data.milestones[0].title'],
  ),
  kind(
    'clans',
    () => guildApi.browse(),
    ({ guilds: [first] }) =>
      first && [
        <GuildDirectoryRow key="row" guild={first} onPress={ignore} />,
        <GuildArenaCard key="card" guild={first} performance={first.pnl} onPress={ignore} />,
      ],
    ['data.guilds'],
    ['data.guilds[0].id', 'data.guilds[0].membersPreview[0].profileId'],
  ),
  kind(
    'a clan',
    ({ clanId }) => guildApi.publicGuild(clanId, 'all'),
    ({ members: [first] }) => first && <GuildMemberRow member={first} onPress={ignore} showContribution />,
    ['data.id'],
    ['data.membersPreview[0].profileId', 'data.members[0].profileId'],
  ),
];

test('a faulty field costs no more than itself', async () => {
  const world = await start();
  for (const [name, findThem, most] of KINDS)
    expect([name, beyond(await findThem(world), most)]).toEqual([name, NOTHING]);
});
