import type { Json } from '../../api.ts';
import type { Sandbox } from '../../sandbox.ts';
import { accountAt } from '../../world/hyperliquid/accounts.ts';
import { DECIMALS, text } from '../../world/hyperliquid/amounts.ts';
import { freeIn } from '../../world/hyperliquid/balances.ts';
import { USDC_TOKEN } from '../../world/hyperliquid/markets.ts';
import { ownerTypedData } from '../../world/hyperliquid/signing.ts';
import type { TypedData } from '../../world/money/signatures.ts';

/** The bridge counts Hyperliquid as a chain with one currency. */
export const HYPERLIQUID_ID = 1337;
export const HYPERLIQUID_USDC = {
  chain: 'hyperliquid',
  asset: `0x${'0'.repeat(32)}`,
  symbol: 'USDC',
  name: 'USD Coin',
  decimals: DECIMALS,
} as const;

export interface Withdrawal {
  id: string;
  user: string;
  amount: bigint;
  depositAddress: string;
  nonce: number;
}

/** A transfer on the exchange carries no note, so its sender first signs which request its nonce stands for. */
export const nonceMapping = ({ id, user, nonce }: Withdrawal): TypedData => ({
  domain: { name: 'RelayNonceMapping', version: '1', chainId: 1 },
  types: {
    EIP712Domain: [
      { name: 'name', type: 'string' },
      { name: 'version', type: 'string' },
      { name: 'chainId', type: 'uint256' },
    ],
    NonceMapping: [
      { name: 'chainId', type: 'string' },
      { name: 'wallet', type: 'address' },
      { name: 'id', type: 'bytes32' },
      { name: 'nonce', type: 'uint256' },
    ],
  },
  primaryType: 'NonceMapping',
  message: { chainId: 'hyperliquid', wallet: user, id, nonce },
});

/** What the person signs and posts to the bridge. */
export function authorizationStep(withdrawal: Withdrawal): Json {
  const { id, user, nonce } = withdrawal;
  const { message: value, ...typed } = nonceMapping(withdrawal);
  const data = {
    sign: { signatureKind: 'eip712', ...typed, value },
    post: {
      endpoint: '/authorize',
      method: 'POST',
      body: { type: 'nonce-mapping', wallet: user, nonce, id },
    },
  };
  return { id: 'authorize', kind: 'signature', requestId: id, items: [{ status: 'incomplete', data }] };
}

/** The action that pays the bridge: out of spot, unless only the perps balance is enough. */
export function transferData(sandbox: Sandbox, { user, amount, depositAddress, nonce }: Withdrawal): Json {
  const covers = (ledger: 'spot' | '') => freeIn(sandbox, accountAt(sandbox, user), ledger) >= amount;
  const { types, primaryType, message } = ownerTypedData('sendAsset', {
    destination: depositAddress,
    sourceDex: covers('') && !covers('spot') ? '' : 'spot',
    destinationDex: 'spot',
    token: USDC_TOKEN,
    amount: text(amount),
    fromSubAccount: '',
  });
  return {
    action: { type: 'sendAsset', parameters: message },
    nonce,
    eip712Types: types,
    eip712PrimaryType: primaryType,
  };
}
