import type { Sandbox } from '../../../sandbox.ts';
import { tokenAt } from '../tokens.ts';
import { type Contract, delegationOf, deployedAt } from './contracts.ts';
import { erc20 } from './erc20.ts';
import { MULTICALL3, multicall3 } from './multicall.ts';
import type { EvmChainName } from './networks.ts';
import { BSC_SWAP_ROUTER, bscSwapRouter } from './swapRouter.ts';

/** The code that answers at an address: deployed there, built in, or delegated to by an account. */
export function contractAt(sandbox: Sandbox, chain: EvmChainName, address: string): Contract | undefined {
  const own = deployedAt(sandbox, chain, address);
  if (own) return own;
  if (address.toLowerCase() === MULTICALL3) return multicall3;
  if (chain === 'bsc' && address.toLowerCase() === BSC_SWAP_ROUTER) return bscSwapRouter;
  if (tokenAt(chain, address)) return erc20;
  const code = delegationOf(sandbox, chain, address);
  return code ? deployedAt(sandbox, chain, code) : undefined;
}
