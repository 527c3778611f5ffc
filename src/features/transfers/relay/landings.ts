import * as v from 'valibot';
import { FilledText } from '@/core/schemas';
import { createPersonStore } from '@/core/stores/createStore';

const Landing = v.object({
  chainId: v.number(),
  currency: FilledText,
  recipient: FilledText,
  /** In whole units. */
  amount: v.number(),
});
type Landing = v.InferOutput<typeof Landing>;

interface Landings {
  /** By Relay's name for the transfer. */
  landings: Readonly<Record<string, Landing>>;
}

const MOST_KEPT = 100;

/** What the person's own transfers have brought somewhere, so that nobody takes it for a deposit. */
export const useLandings = createPersonStore<Landings>(() => ({ landings: {} }), {
  name: 'nuvra.relay.landings.v1',
  pick: ({ landings }) => ({ landings }),
  schema: v.object({ landings: v.record(v.string(), Landing) }),
});

/** However often it is heard of, it counts once. */
export function noteLanding(requestId: string, landing: Landing): void {
  useLandings.setState(({ landings }) => ({
    landings: Object.fromEntries(Object.entries({ ...landings, [requestId]: landing }).slice(-MOST_KEPT)),
  }));
}
