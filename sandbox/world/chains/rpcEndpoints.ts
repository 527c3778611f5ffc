import { defineState, type Sandbox } from '../../sandbox.ts';
import { hasHabit } from '../money/habits.ts';
import type { ChainKey } from '../tokens/catalogue.ts';

/** Where the chains answer, by chain key. Whoever plays a chain adds its address; one without a host is ours. */
export const rpcEndpoints = defineState(() => ({}) as Partial<Record<ChainKey | (string & {}), string[]>>);

/** Whether the node that builds name for a chain is some blocks behind the others. */
export const isOwnNodeBehind = (sandbox: Sandbox, chain: string): boolean =>
  chain !== 'solana' && hasHabit(sandbox, 'own-node-behind', chain);

/** The others have the same address with this behind it, and the backend names them. */
export const OTHER_NODES = '?others';
