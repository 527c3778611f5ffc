import { useSimpleNavigationGuard } from '../navigationGuard';
import { useAppSwipeMenu } from './swipeMenu';

/** What a press on one's own picture does: it opens the side menu, or the account where there is no menu. */
export function useAccountPress(): () => void {
  const { isSwipeMenuEnabled, openSwipeMenu } = useAppSwipeMenu();
  const { push } = useSimpleNavigationGuard();
  return isSwipeMenuEnabled ? openSwipeMenu : () => push('/account');
}
