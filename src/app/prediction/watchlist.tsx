import { lateScreen } from '@/shell/lateScreen';

export default lateScreen(
  () => import('@/features/watchlist/PredictionWatchlistRoute'),
  'PredictionWatchlistRoute',
);
