import { SocialHomeScreen } from '@/features/social/feed/SocialHomeScreen';
import { late, useLate } from '@/ui/late';

const lateTraders = late(
  () => import('@/features/traders/boards/SocialLeaderboardScreen'),
  'SocialLeaderboardScreen',
);
const lateClans = late(() => import('@/features/guilds/arena/GuildArena'), 'GuildArena');

function Traders({ isActive }: { isActive: boolean }) {
  const Screen = useLate(lateTraders);
  return Screen && <Screen active={isActive} />;
}

function Clans({ isActive }: { isActive: boolean }) {
  const Arena = useLate(lateClans);
  return Arena && <Arena isActive={isActive} />;
}

/** The social tab. Its arena loads when somebody goes there. */
export function SocialTabScreen() {
  return <SocialHomeScreen Traders={Traders} Clans={Clans} />;
}
