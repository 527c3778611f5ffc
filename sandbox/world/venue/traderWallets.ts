import type { Sandbox } from '../../sandbox.ts';
import { deployedAt } from '../chains/evm/contracts.ts';
import { CROWD_SIZE, traderAt } from '../markets/crowd.ts';
import { setApprovals } from './approvals.ts';
import { deployVenueWallet } from './venueWallet.ts';

const crowd = new Set<string>();

/**
 * Everybody who trades on the venue has a wallet there: a contract, which stands on Polygon only and lets the venue take its cash.
 * Those of the crowd are made when somebody first looks.
 */
export function openTraderWallet(sandbox: Sandbox, address: string): void {
  if (crowd.size === 0) for (let index = 0; index < CROWD_SIZE; index += 1) crowd.add(traderAt(index).wallet);
  const wallet = address.toLowerCase();
  if (!crowd.has(wallet) || deployedAt(sandbox, 'polygon', wallet)) return;
  deployVenueWallet(sandbox, wallet, wallet);
  setApprovals(sandbox, wallet, true);
}
