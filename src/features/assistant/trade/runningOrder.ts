import { noteOwner } from '@/core/session/owner';
import { createPersonStore } from '@/core/stores/createStore';

/** Orders leave one at a time, whichever card they come from: closing a card does not stop its order. */
const useRunningOrder = createPersonStore(() => ({ isRunning: false }));

export const useIsOrderRunning = (): boolean => useRunningOrder(({ isRunning }) => isRunning);

/** Does nothing while another order is on its way. */
export async function runAlone(work: () => Promise<void>): Promise<void> {
  if (useRunningOrder.getState().isRunning) return;
  const owner = noteOwner();
  useRunningOrder.setState({ isRunning: true });
  try {
    await work();
  } finally {
    // After a sign-out, the place may be another person's.
    if (owner.isCurrent()) useRunningOrder.setState({ isRunning: false });
  }
}
