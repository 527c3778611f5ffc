import { roundAt } from '@sandbox/world/markets/roundRecords.ts';
import { allGames } from '@sandbox/world/markets/scoreboard.ts';
import { findEvent } from '@sandbox/world/markets/world.ts';
import { allClans } from '@sandbox/world/social/clans.ts';
import { crowdMembers } from '@sandbox/world/social/members.ts';
import { postsOf } from '@sandbox/world/social/posts.ts';
import { type Href, router } from 'expo-router';
import { extractExpoPathFromURL } from 'expo-router/build/fork/extractPathFromURL';
import { redirectSystemPath } from '@/app/+native-intent';
import { generateAppLink, type ShareRoute } from '@/frame/routes/shareRoutes';
import { sandbox } from './outside';
import { launch, settle, signIn, until, visitedRoutes } from './phone';

const code = 'Welcome';
const slug = 'who-will-be-the-next-mayor-of-port-halden';

/** Each kind of link, and the route file that must open. */
const LINKS: [ShareRoute, string][] = [
  [{ type: 'guild', guildId: allClans(sandbox)[0]?.id ?? '' }, 'guilds/[...page]'],
  [{ type: 'guildInvite', inviteId: 'a' }, 'guilds/[...page]'],
  [{ type: 'prediction', slug }, 'prediction/[slug]'],
  [{ type: 'sportsGame', gameId: allGames(sandbox)[0]?.plan.gameId ?? '' }, 'sports/game/[gameId]'],
  [{ type: 'sportsLeague', leagueId: 'nba' }, 'sports/league/[leagueId]'],
  [{ type: 'hip4', eventId: 'question-21', outcomeId: 203 }, 'hip4/[eventId]'],
  [{ type: 'upOrDown', slug: roundAt(sandbox, 'BTC', 'daily')?.slug ?? '', side: 'UP' }, 'up-or-down/[slug]'],
  [{ type: 'invite', code }, 'invite/[code]'],
  [{ type: 'ref', code }, 'ref/[code]'],
  [{ type: 'join', code }, 'join'],
  [{ type: 'socialPost', postId: postsOf(sandbox)[0]?.id ?? '' }, 'prediction/social/[...page]'],
  [{ type: 'socialProfile', profileId: crowdMembers()[0]?.profileId ?? '' }, 'social/[...page]'],
  [{ type: 'dailyBrief', slug: 'port-halden-picks-a-mayor' }, 'news/[slug]'],
  [{ type: 'socialDigest', deliveryId: 'a' }, 'social/[...page]'],
  [
    {
      type: 'marketDiscussion',
      roomId: `market:polymarket:${findEvent(sandbox, slug)?.markets[0]?.conditionId}`,
    },
    'chat/[roomId]',
  ],
  [{ type: 'home' }, '(tabs)/home'],
  [{ type: 'worldCup' }, '(tabs)/sports/index'],
  [{ type: 'portfolio' }, 'portfolio/index'],
  [{ type: 'cashback' }, 'cashback'],
  [{ type: 'points' }, 'airdrop'],
  [{ type: 'explore' }, '(tabs)/markets/index'],
];

test('every link that the app shares opens its screen from another app', async () => {
  await signIn();
  await launch();
  for (const [route, screen] of LINKS) {
    const link = generateAppLink({ ...route, referralCode: 'A B' });
    // What the route stack does with a link that the phone hands it.
    const path = extractExpoPathFromURL([], redirectSystemPath({ path: link, initial: false }) ?? '');
    visitedRoutes.clear();
    router.dismissTo('/account');
    router.push(`/${path}` as Href);
    await until(`${link} opens ${screen}`, () => visitedRoutes.has(screen));
    // Some routes only lead on. One that is still loading would do so over the next link.
    await settle();
  }
});
