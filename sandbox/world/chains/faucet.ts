import { formatUnits } from 'viem/utils';
import { defineState, type Sandbox } from '../../sandbox.ts';
import { personById } from '../people/people.ts';
import { accountsOf, ownerOfAddress } from './accounts.ts';
import { balanceSlot, ledgerState } from './ledgerState.ts';
import { type ChainName, tokenBySymbol } from './tokens.ts';

/** Everybody begins with a little of everything, and with enough coins to pay for gas. */
const STARTING: readonly [chain: ChainName, symbol: string, amount: string][] = [
  ['solana', 'SOL', '2500000000'],
  ['solana', 'USDC', '250000000'],
  ['solana', 'BONK', '120000000000'],
  ['base', 'ETH', '20000000000000000'],
  ['base', 'USDC', '120000000'],
  ['bsc', 'BNB', '150000000000000000'],
  ['bsc', 'USDT', '40000000000000000000'],
  ['polygon', 'POL', '5000000000000000000'],
  ['polygon', 'USDC.e', '20000000'],
  ['polygon', 'pUSD', '75000000'],
  ['robinhood', 'ETH', '10000000000000000'],
  ['arbitrum', 'ETH', '8000000000000000'],
  ['arbitrum', 'USDC', '30000000'],
  // What gathers in a wallet unasked: hidden, suspected spam, and without a price.
  ['bsc', 'OLDC', '300000000000000000000'],
  ['base', 'GIFT', '5000000000000000000000'],
  ['base', 'SEED', '42000000000000000000'],
];

const told = defineState(() => new Set<string>());

/** Gives the person their starting money, once. */
export function fund(sandbox: Sandbox, personId: string): void {
  // Kept with the money: a transaction that is undone takes back both.
  const { balances, storage } = ledgerState(sandbox);
  if (storage.has(`faucet/${personId}`)) return;
  storage.set(`faucet/${personId}`, 'served');
  const { evm, solana, venue } = accountsOf(sandbox, personId);
  const gifts = STARTING.map(([chain, symbol, amount]) => {
    const token = tokenBySymbol(chain, symbol);
    // Cash for bets lies in the person's wallet on the venue.
    const owner = symbol === 'pUSD' ? venue : chain === 'solana' ? solana : evm;
    const slot = balanceSlot(chain, owner, token.asset);
    balances.set(slot, (balances.get(slot) ?? 0n) + BigInt(amount));
    return `${formatUnits(BigInt(amount), token.decimals)} ${symbol} (${chain})`;
  });
  if (told(sandbox).has(personId)) return;
  told(sandbox).add(personId);
  sandbox.tell(`${personById(sandbox, personId)?.email ?? personId} starts with ${gifts.join(', ')}`);
}

/** Whoever looks at a person's wallet finds the starting money in it. */
export function openAccount(sandbox: Sandbox, address: string): void {
  const personId = ownerOfAddress(sandbox, address);
  if (personId) fund(sandbox, personId);
}
