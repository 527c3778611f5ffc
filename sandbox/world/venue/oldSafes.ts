import { encodeFunctionData, type Hex, parseAbi } from 'viem';
import { notFound, Refusal } from '../../api.ts';
import { defineState, type Sandbox } from '../../sandbox.ts';
import { findTransaction, isMined } from '../chains/evm/chain.ts';
import { NETWORKS } from '../chains/evm/networks.ts';
import { DAY } from '../markets/catalogue/worldModel.ts';
import { allEvents, isTrading } from '../markets/world.ts';
import type { VenueCall } from './safeTransactions.ts';
import { toCash, venueAccountOf } from './venueAccount.ts';

/** The shares in Safes of earlier days. Each leaves by a transaction that the Safe's owner has signed. */

export const CONDITIONAL_TOKENS = '0x4D97DCd97eC945f40cF65F87097ACe5EA0476045';
export const CONDITIONAL_TOKENS_ABI = parseAbi([
  'function balanceOf(address holder, uint256 tokenId) view returns (uint256)',
  'function safeTransferFrom(address from, address to, uint256 tokenId, uint256 amount, bytes data)',
  'function setApprovalForAll(address operator, bool approved)',
  'function isApprovedForAll(address owner, address operator) view returns (bool)',
]);

interface SafePosition {
  tokenId: string;
  shares: number;
  /** What one share cost. */
  price: number;
  /** Its transfer is always undone. */
  isStuck?: boolean;
}

interface Move {
  personId: string;
  safe: string;
  tokenId: string;
  hash: Hex;
}

const state = defineState(() => ({
  /** By Safe, in lower case. */
  positions: new Map<string, SafePosition[]>(),
  moves: [] as Move[],
}));

/** What is still in the Safe. */
export function safePositionsOf(sandbox: Sandbox, safe: string): SafePosition[] {
  receiveMoved(sandbox);
  return state(sandbox).positions.get(safe.toLowerCase()) ?? [];
}

/** Leaves ten shares in each of some markets that stay open. */
export function fillSafe(sandbox: Sandbox, safe: string, count: number): void {
  const markets = allEvents(sandbox)
    .filter(({ platform, endsAt }) => platform === 'polymarket' && endsAt > sandbox.now() + DAY)
    .flatMap((event) => event.markets.find((market) => isTrading(sandbox, market)) ?? []);
  const positions = markets
    .slice(0, count)
    .map(({ tokenIds }) => ({ tokenId: tokenIds[0], shares: 10, price: 0.4 }));
  state(sandbox).positions.set(safe.toLowerCase(), positions);
}

/** From now on the last position of the Safe stays where it is, or leaves like the others. */
export function holdSafePosition(sandbox: Sandbox, safe: string, isStuck: boolean): void {
  const last = safePositionsOf(sandbox, safe).at(-1);
  if (!last) throw new Refusal(409, 'NO_POSITION', 'There is no position left in the Safe.');
  last.isStuck = isStuck;
}

/** The call by which a Safe gives all its shares of an outcome away. */
export function transferCall(sandbox: Sandbox, safe: Hex, to: Hex, tokenId: string): VenueCall {
  const position = safePositionsOf(sandbox, safe).find((one) => one.tokenId === tokenId);
  if (!position) throw notFound('This position');
  const args = [safe, to, BigInt(tokenId), toCash(position.shares), '0x'] as const;
  const data = encodeFunctionData({ abi: CONDITIONAL_TOKENS_ABI, functionName: 'safeTransferFrom', args });
  return { target: CONDITIONAL_TOKENS, value: '0', data };
}

/** Remembers a transfer that was sent: its shares arrive with the block. */
export function noteMove(sandbox: Sandbox, move: Move): void {
  state(sandbox).moves.push(move);
  receiveMoved(sandbox);
}

/** Enters the shares whose transfers are mined into the accounts of their owners. */
export function receiveMoved(sandbox: Sandbox): void {
  const { positions, moves } = state(sandbox);
  for (const move of moves.splice(0)) {
    const found = findTransaction(sandbox, NETWORKS.polygon, move.hash);
    if (!found || !isMined(found)) {
      moves.push(move);
      continue;
    }
    const held = positions.get(move.safe.toLowerCase()) ?? [];
    const position = held.find(({ tokenId }) => tokenId === move.tokenId);
    if (found.status === 0 || !position) continue;
    held.splice(held.indexOf(position), 1);
    const { tokenId, shares, price } = position;
    venueAccountOf(sandbox, move.personId).fills.push({
      side: 'BUY',
      tokenId,
      shares,
      price,
      at: sandbox.now(),
      hash: move.hash,
      isMove: true,
    });
  }
}
