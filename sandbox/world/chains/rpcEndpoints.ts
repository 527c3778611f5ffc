import { defineState } from '../../sandbox.ts';
import type { ChainKey } from '../tokens/catalogue.ts';

/** Where the chains answer, by chain key. Whoever plays a chain adds its address; one without a host is ours. */
export const rpcEndpoints = defineState(() => ({}) as Partial<Record<ChainKey | (string & {}), string[]>>);
