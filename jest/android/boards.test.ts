import { followedWallets } from '@sandbox/world/social/follows.ts';
import { crowdMembers } from '@sandbox/world/social/members.ts';
import { fireEvent } from '@testing-library/react-native';
import { type Href, router } from 'expo-router';
import { sandbox } from './outside';
import { launch, press, settle, shown, signIn } from './phone';

test('every board of traders opens, and the sheet of its filters', async () => {
  const { id } = await signIn();
  followedWallets(sandbox, id).set(crowdMembers()[0]?.walletAddress ?? '', {
    activity: true,
    resolution: false,
  });
  await launch();
  router.push('/feed/discover' as Href);
  await shown('social.leaderboard.internal.row');
  for (const [source, row] of [
    ['official', 'social.leaderboard.official.row'],
    ['analytics', 'trader.list'],
    ['following', 'social.leaderboard.following.external-row'],
    ['analysts', 'social.analysts.row'],
  ] as const) {
    await fireEvent(await shown('social.leaderboard.sources'), 'pressAction', {
      nativeEvent: { event: source },
    });
    await shown(row);
    await settle();
  }
  await press('social.analysts.filters.open');
  await shown('social.analysts.filters.apply');
});
