import { createPersonStore } from '@/core/stores/createStore';

/** Orders leave one at a time, whichever card they come from: closing a card does not stop its order. */
const useRunningOrder = createPersonStore<{ run: object | null }>(() => ({ run: null }));

export const useIsOrderRunning = (): boolean => useRunningOrder(({ run }) => run !== null);

/** Does nothing while another order is on its way. */
export async function runAlone(work: () => Promise<void>): Promise<void> {
  if (useRunningOrder.getState().run) return;
  const run = {};
  useRunningOrder.setState({ run });
  try {
    await work();
  } finally {
    // After a sign-out, the place may be another person's.
    if (useRunningOrder.getState().run === run) useRunningOrder.setState({ run: null });
  }
}
