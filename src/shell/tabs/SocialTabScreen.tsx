import { SocialHomeScreen } from '@/features/social/feed/SocialHomeScreen';
import { useTranslation } from '@/ui/language';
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
  const { language } = useTranslation();
  // Many texts are made outside components, which a change of language does not reach.
  return <SocialHomeScreen key={language} Traders={Traders} Clans={Clans} />;
}
