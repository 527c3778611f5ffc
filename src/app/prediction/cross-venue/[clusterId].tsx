import { lateScreen } from '@/shell/lateScreen';

export default lateScreen(
  () => import('@/features/discovery/crossVenue/comparison/CrossVenueClusterRoute'),
  'CrossVenueClusterRoute',
);
