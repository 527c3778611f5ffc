import {
  ASSOCIATED_TOKEN_PROGRAM,
  associatedAddress,
  mintAt,
} from '@sandbox/world/chains/solana/tokenAccounts.ts';
import { readTransaction, type SolanaTransaction } from '@sandbox/world/chains/solana/wire.ts';
import { tokenBySymbol } from '@sandbox/world/chains/tokens.ts';
import { base58 } from '@scure/base';

/** Solana's transactions are bytes: what a lie changes in them is put in the place of what stood there. */

export const SOLANA_STRANGER = '3'.repeat(44);
const SYSTEM_PROGRAM = '11111111111111111111111111111111';

export function readSolana(text: unknown): SolanaTransaction | undefined {
  if (typeof text !== 'string' || !/^[A-Za-z0-9+/]{200,}=*$/.test(text)) return undefined;
  try {
    return readTransaction(new Uint8Array(Buffer.from(text, 'base64')));
  } catch {
    return undefined;
  }
}

function replace(text: string, changes: readonly (readonly [from: Uint8Array, to: Uint8Array])[]): string {
  const bytes = Buffer.from(text, 'base64');
  for (const [from, to] of changes) {
    for (let at = bytes.indexOf(from); at >= 0; at = bytes.indexOf(from, at + 1)) bytes.set(to, at);
  }
  return bytes.toString('base64');
}

const keys = (changes: readonly (readonly [from: string, to: string])[]) =>
  changes.map(([from, to]) => [base58.decode(from), base58.decode(to)] as const);

/** The instructions that pay somebody: coins, or a token. */
function paymentsOf({ instructions }: SolanaTransaction) {
  return instructions.flatMap(({ program, accounts, data }) => {
    const isCoin = program === SYSTEM_PROGRAM && data[0] === 2;
    const mint = mintAt(accounts[1] ?? '');
    if (!isCoin && !(data[0] === 12 && mint)) return [];
    const owner = instructions.find(
      (one) => one.program === ASSOCIATED_TOKEN_PROGRAM && one.accounts[1] === accounts[2],
    )?.accounts[2];
    return [{ data, mint, amountAt: isCoin ? 4 : 1, accounts, owner }];
  });
}

export function payMore(text: string, times: bigint): string {
  const transaction = readSolana(text);
  if (!transaction) return text;
  const changes = paymentsOf(transaction).map(({ data, amountAt }) => {
    const more = Buffer.from(data);
    more.writeBigUInt64LE(more.readBigUInt64LE(amountAt) * times, amountAt);
    return [data, new Uint8Array(more)] as const;
  });
  return replace(text, changes);
}

export function payStranger(text: string): string {
  const transaction = readSolana(text);
  if (!transaction) return text;
  const changes = paymentsOf(transaction).flatMap(({ mint, accounts, owner }) => {
    if (!mint) return [[accounts[1] ?? '', SOLANA_STRANGER] as const];
    const target = [accounts[2] ?? '', associatedAddress(SOLANA_STRANGER, mint)] as const;
    return owner ? [target, [owner, SOLANA_STRANGER] as const] : [target];
  });
  return replace(text, keys(changes));
}

/** The same number of another token. */
export function payOtherToken(text: string): string {
  const transaction = readSolana(text);
  const other = mintAt(tokenBySymbol('solana', 'BONK').asset);
  if (!transaction || !other) return text;
  const changes = paymentsOf(transaction).flatMap(({ mint, accounts, owner }) => {
    const [source = '', , target = '', payer = ''] = accounts;
    if (!mint || !owner) return [];
    return [
      [mint.address, other.address],
      [source, associatedAddress(payer, other)],
      [target, associatedAddress(owner, other)],
    ] as const;
  });
  const decimals = paymentsOf(transaction).flatMap(({ data, mint }) =>
    mint ? [[data, Uint8Array.of(...data.slice(0, 9), other.decimals)] as const] : [],
  );
  return replace(text, [...decimals, ...keys(changes)]);
}
