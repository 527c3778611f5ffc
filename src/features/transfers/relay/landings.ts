import * as v from 'valibot';
import { FilledText } from '@/core/schemas';
import { serverNow } from '@/core/serverClock';
import { createPersonStore } from '@/core/stores/createStore';

const Landing = v.object({
  chainId: v.number(),
  currency: FilledText,
  recipient: FilledText,
  /** In whole units. What has left for good is less than nothing. */
  amount: v.number(),
  /** By the server's clock. */
  at: v.fallback(v.number(), 0),
});
type Landing = v.InferOutput<typeof Landing>;

interface Landings {
  /** By Relay's name for the transfer. */
  landings: Readonly<Record<string, Landing>>;
}

const MOST_KEPT = 100;

/** What the person's own transfers have brought somewhere or taken from there, so that nobody takes it for a deposit. */
export const useLandings = createPersonStore<Landings>(() => ({ landings: {} }), {
  name: 'nuvra.relay.landings.v1',
  pick: ({ landings }) => ({ landings }),
  schema: v.object({ landings: v.record(v.string(), Landing) }),
});

/** The name of what a transfer has taken from where it began. */
export const departureOf = (requestId: string): string => `${requestId}:departure`;

const EARLIER = 'earlier:';

/** However often it is heard of, it counts once. */
export function noteLanding(id: string, landing: Omit<Landing, 'at'>): void {
  useLandings.setState(({ landings }) => {
    if (landings[id]) return { landings };
    const next: Record<string, Landing> = { ...landings, [id]: { ...landing, at: serverNow() } };
    const single = Object.keys(next).filter((name) => !name.startsWith(EARLIER));
    // Sums that forgot an old one would look like new money.
    for (const name of single.slice(0, -MOST_KEPT)) {
      const old = next[name] as Landing;
      const sum = `${EARLIER}${old.chainId}:${old.currency}:${old.recipient}`;
      next[sum] = { ...old, amount: old.amount + (next[sum]?.amount ?? 0) };
      delete next[name];
    }
    return { landings: next };
  });
}
