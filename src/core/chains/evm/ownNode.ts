import { waitAtMost } from '@/platform/timeLimit';
import type { EvmProvider } from './EvmProvider';

/** Where one chain is asked. */
export interface ChainNodes {
  /** The node in use, which the backend may have named. */
  getProvider(): EvmProvider;
  /** The one that the build names. */
  getOwnNode(): EvmProvider;
}

/** How long the app's own node is waited for where the payment can go on without it. */
export const OWN_NODE_MS = 3000;

/** A second opinion from that node. Nothing where it is the one in use, or gives no answer. */
export async function askOwnNode<Answer>(
  nodes: ChainNodes,
  ask: (node: EvmProvider) => Promise<Answer>,
): Promise<Answer | undefined> {
  const node = nodes.getOwnNode();
  if (node.url === nodes.getProvider().url) return undefined;
  return waitAtMost(
    OWN_NODE_MS,
    ask(node).catch(() => undefined),
  );
}
