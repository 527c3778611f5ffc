import * as v from 'valibot';
import { validItems } from '@/core/schemas';
import { createDeviceStore } from '@/core/stores/createStore';

const MOST_REMEMBERED = 200;

/** The deposits without a good end of which their owner wants to hear no more. A new sign-in must not bring them back. */
export const useSeenDeposits = createDeviceStore<{ seen: readonly string[] }>(() => ({ seen: [] }), {
  name: 'nuvra-seen-deposits',
  pick: ({ seen }) => ({ seen }),
  schema: v.object({ seen: validItems(v.string()) }),
});

export function noteSeenDeposit(id: string): void {
  useSeenDeposits.setState(({ seen }) => ({ seen: [...seen, id].slice(-MOST_REMEMBERED) }));
}
