import { lateScreen } from '@/shell/lateScreen';

export default lateScreen(
  () => import('@/features/sports/upcoming/SportsUpcomingGamesScreen'),
  'SportsUpcomingGamesScreen',
);
