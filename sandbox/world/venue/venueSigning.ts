/*
 * Builds the EIP-712 data for orders, logins and wallet creation, and checks signatures by
 * recovering who signed. An order is bound to one exchange through its domain, so the exchange
 * chosen for the market must be the one passed on when the order is hashed. The check takes either
 * typed data, which it hashes itself, or a finished hash. It returns nothing on success and throws
 * a refusal otherwise.
 */
import { type Hex, hashTypedData, isHex, recoverAddress } from 'viem';
import { digest, Refusal } from '../../api.ts';
import type { Sandbox } from '../../sandbox.ts';
import { isVersion2, type WorldMarket } from '../markets/catalogue/worldModel.ts';
import type { TypedData } from '../money/signatures.ts';
import { addressesOf } from '../people/wallets.ts';
import { VENUE_CONTRACTS } from './contracts.ts';

/** What the venue has people sign, and the check that they did. */

export const CTF_EXCHANGE = VENUE_CONTRACTS.exchange;
export const NEG_RISK_EXCHANGE = VENUE_CONTRACTS.negRiskExchange;
/** Trades combos, and markets of version 2. */
export const COMBO_EXCHANGE = VENUE_CONTRACTS.exchangeV3;

export function exchangeOf(market: Pick<WorldMarket, 'negRisk' | 'conditionId'>): Hex {
  // Version 2 is tested first, so negRisk has no say for such markets.
  if (isVersion2(market)) return VENUE_CONTRACTS.exchangeV3;
  return market.negRisk ? NEG_RISK_EXCHANGE : CTF_EXCHANGE;
}

type Fields = { name: string; type: string }[];

/**
 * Each entry is the type, a space, then the name: 'uint8 side' becomes { name: 'side', type:
 * 'uint8' }.
 */
const fields = (text: string): Fields =>
  text.split(', ').map((field) => {
    const [type = '', name = ''] = field.split(' ');
    return { name, type };
  });

/**
 * The order and spelling of these fields go into the type hash; changing either changes every
 * order's hash and invalidates signatures made before.
 */
const ORDER = fields(
  'uint256 salt, address maker, address signer, uint256 tokenId, uint256 makerAmount, uint256 takerAmount, uint8 side, uint8 signatureType, uint256 timestamp, bytes32 metadata, bytes32 builder',
);
const ZERO = `0x${'0'.repeat(64)}`;

/** An order's hash and what its owner signs: the order itself, or for a deposit wallet a nested form of it. */
export function orderToSign(order: Record<string, unknown>, exchange: Hex) {
  const domain = {
    name: 'Polymarket CTF Exchange',
    version: exchange === VENUE_CONTRACTS.exchangeV3 ? '3' : '2',
    chainId: 137,
    verifyingContract: exchange,
  } as const;
  const plain = { domain, types: { Order: ORDER }, primaryType: 'Order', message: order } as const;
  const nested: TypedData = {
    domain,
    types: {
      TypedDataSign: fields(
        'Order contents, string name, string version, uint256 chainId, address verifyingContract, bytes32 salt',
      ),
      Order: ORDER,
    },
    primaryType: 'TypedDataSign',
    message: {
      contents: order,
      name: 'DepositWallet',
      version: '1',
      chainId: 137,
      verifyingContract: order.signer,
      salt: ZERO,
    },
  };
  // The same address as signer and maker marks a deposit wallet. The comparison is exact, so two
  // spellings of one address that differ in case would get the plain form.
  const typedData: TypedData = order.signer === order.maker ? nested : plain;
  // The hash is that of the plain order in both cases, even when the nested form is what gets
  // signed.
  return { typedData, hash: hashTypedData(plain) };
}

/**
 * The nonce is fixed at 0, so only the address and the timestamp tell one login from another.
 */
export const loginToSign = (address: string, timestamp: string): TypedData => ({
  domain: { name: 'ClobAuthDomain', version: '1', chainId: 137 },
  types: { ClobAuth: fields('address address, string timestamp, uint256 nonce, string message') },
  primaryType: 'ClobAuth',
  message: { address, timestamp, nonce: 0, message: 'This message attests that I control the given wallet' },
});

/** The order to make a wallet on the venue, which costs nothing. */
export const deploymentToSign: TypedData = {
  domain: {
    name: 'Contract Proxy Factory',
    chainId: 137,
    verifyingContract: `0x${digest('proxy factory').slice(0, 40)}`,
  },
  types: { CreateProxy: fields('address paymentToken, uint256 payment, address paymentReceiver') },
  primaryType: 'CreateProxy',
  message: {
    paymentToken: `0x${'0'.repeat(40)}`,
    payment: '0',
    paymentReceiver: `0x${'0'.repeat(40)}`,
  },
};

/** Refuses what the person's own wallet has not signed. Before they have a wallet, any signer will do. */
export async function needSignature(
  sandbox: Sandbox,
  personId: string,
  signed: TypedData | Hex,
  signature: unknown,
): Promise<void> {
  const hash = typeof signed === 'string' ? signed : hashTypedData(signed);
  // 132 characters are 0x and 65 bytes: r and s with 32 each, and one for v.
  const isWellFormed = typeof signature === 'string' && isHex(signature) && signature.length === 132;
  // Recovery throws on impossible values; catching that leads to the same refusal as a malformed
  // signature.
  const signer = isWellFormed ? await recoverAddress({ hash, signature }).catch(() => undefined) : undefined;
  const owner = addressesOf(sandbox, personId)?.evm;
  // Recovery yields some address for nearly any well-formed signature, so only the match with the
  // owner proves anything. Case is ignored because checksummed and lowercase spellings mean the
  // same address.
  if (!signer || (owner && owner.toLowerCase() !== signer.toLowerCase())) {
    throw new Refusal(400, 'SIGNATURE_INVALID', 'The signature is not valid for this account.');
  }
}
