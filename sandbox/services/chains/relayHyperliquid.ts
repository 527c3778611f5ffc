import type { Json } from '../../api.ts';
import type { Ledger } from '../../world/hyperliquid/accounts.ts';
import { DECIMALS } from '../../world/hyperliquid/amounts.ts';
import { USDC_TOKEN_ID } from '../../world/hyperliquid/markets.ts';
import { assetSend, dollarSend } from '../../world/hyperliquid/sends.ts';
import type { TypedData } from '../../world/money/signatures.ts';

/** The bridge counts Hyperliquid as a chain, and the dollars in each of its two places as a currency. */
export const HYPERLIQUID_ID = 1337;
const usdc = { chain: 'hyperliquid', symbol: 'USDC', name: 'USD Coin', decimals: DECIMALS } as const;
const PERPS_USDC = { ...usdc, asset: `0x${'0'.repeat(32)}` };
export const HYPERLIQUID_CURRENCIES = [PERPS_USDC, { ...usdc, asset: USDC_TOKEN_ID }] as const;
export type HyperliquidCurrency = (typeof HYPERLIQUID_CURRENCIES)[number];

export const ledgerOf = ({ asset }: HyperliquidCurrency): Ledger =>
  asset === PERPS_USDC.asset ? '' : 'spot';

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

/**
 * The action that pays the bridge, out of the place that was asked for. Whether the exchange takes that from this account is for
 * whoever signs to know.
 */
export function transferData(
  { amount, depositAddress: destination, nonce }: Withdrawal,
  currency: HyperliquidCurrency,
  inDollars: boolean,
): Json {
  const source = ledgerOf(currency);
  const isDollars = inDollars && source === '';
  const send = { destination, amount, nonce };
  const { types, primaryType, message } = isDollars ? dollarSend(send) : assetSend(source, send);
  const { nonce: _, time: __, ...parameters } = message;
  return {
    action: { type: isDollars ? 'usdSend' : 'sendAsset', parameters },
    nonce,
    eip712Types: types,
    eip712PrimaryType: primaryType,
  };
}
