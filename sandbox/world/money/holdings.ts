import { base58 } from '@scure/base';
import { formatUnits, hexToBytes } from 'viem';
import { digest, Refusal } from '../../api.ts';
import type { Sandbox } from '../../sandbox.ts';
import { accountsOf } from '../chains/accounts.ts';
import { fund } from '../chains/faucet.ts';
import { balanceOf, mint } from '../chains/ledger.ts';
import { findToken, LISTED_TOKENS, type ListedToken, PREDICTION_CASH } from '../tokens/catalogue.ts';

/** What people hold, as the chains have it. Whatever the backend moves for them moves there. */

/** Where a person keeps a token: in their own wallet, and cash for bets in their wallet on the venue. */
function ownerAddress(sandbox: Sandbox, personId: string, token: ListedToken): string {
  const { evm, solana, venue } = accountsOf(sandbox, personId);
  if (token.address === PREDICTION_CASH) return venue;
  return token.chainID === 'solana' ? solana : evm;
}

/** The token as its chain's ledger names it. */
export const assetNameOf = (token: ListedToken) => (token.is_native ? 'native' : token.address);

export function holdingOf(sandbox: Sandbox, personId: string, token: ListedToken): bigint {
  fund(sandbox, personId);
  return balanceOf(sandbox, token.chainID, ownerAddress(sandbox, personId, token), assetNameOf(token));
}

/** Every listed token that the person has any of. */
export function holdingsOf(sandbox: Sandbox, personId: string): Map<ListedToken, bigint> {
  const holdings = LISTED_TOKENS.map((token) => [token, holdingOf(sandbox, personId, token)] as const);
  return new Map(holdings.filter(([, amount]) => amount > 0n));
}

export function credit(sandbox: Sandbox, personId: string, token: ListedToken, amount: bigint): void {
  fund(sandbox, personId);
  mint(sandbox, token.chainID, ownerAddress(sandbox, personId, token), assetNameOf(token), amount);
}

/** Takes an amount away; refused when there is less. */
export function debit(sandbox: Sandbox, personId: string, token: ListedToken, amount: bigint): void {
  needFunds(sandbox, personId, token, amount);
  credit(sandbox, personId, token, -amount);
}

export function needFunds(sandbox: Sandbox, personId: string, token: ListedToken, amount: bigint): void {
  const held = holdingOf(sandbox, personId, token);
  if (held >= amount) return;
  const message = `Not enough ${token.symbol}: ${formatUnits(held, token.decimals)} available.`;
  throw new Refusal(422, 'INSUFFICIENT_BALANCE', message);
}

/** The token behind a chain asset of a request. */
export function tokenOfAsset(asset: unknown): ListedToken {
  const { chain, kind, address } = (asset ?? {}) as Record<string, string | undefined>;
  const token =
    kind === 'native'
      ? LISTED_TOKENS.find((listed) => listed.chainID === chain && listed.is_native)
      : undefined;
  const found = token ?? findToken(chain ?? '', address);
  if (!found) throw new Refusal(422, 'ASSET_NOT_SUPPORTED', 'This asset is not supported.');
  return found;
}

export const assetOf = (token: ListedToken) =>
  token.is_native
    ? { chain: token.chainID, kind: 'native' as const }
    : { chain: token.chainID, kind: 'token' as const, address: token.address };

export const assetKeyOf = (token: ListedToken): string =>
  token.is_native ? `${token.chainID}:native` : `${token.chainID}:token:${token.address}`;

/** The token that holds people's cash for bets. */
export function predictionCash(): ListedToken {
  const token = findToken('polygon', PREDICTION_CASH);
  if (!token) throw new Error('Prediction cash is not listed');
  return token;
}

/** The addresses of a person: their own wallets, and their wallet on the venue. */
export { accountsOf as addressesOf };

/** An address on Solana that follows from the texts. */
export const solanaAddress = (...seed: string[]): string =>
  base58.encode(hexToBytes(`0x${digest('solana', ...seed)}`));

/** A hash as the chain's explorers show it. */
export function transactionHash(chain: string, ...seed: unknown[]): string {
  if (chain !== 'solana') return `0x${digest(chain, ...seed)}`;
  return base58.encode(hexToBytes(`0x${digest('a', ...seed)}${digest('b', ...seed)}`));
}
