/*
 * Catches addresses that no other route matches, with a deferred import.
 */
import { lateScreen } from '@/shell/lateScreen';

export default lateScreen(() => import('@/shell/routes/UnknownAddressRoute'), 'UnknownAddressRoute');
