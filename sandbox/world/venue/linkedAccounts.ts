import { decodeFunctionData, getAddress, type Hex, hashMessage, hashTypedData, pad, parseAbi } from 'viem';
import { privateKeyToAddress } from 'viem/accounts';
import { digest, type Json, Refusal, stableId } from '../../api.ts';
import { defineState, type Sandbox } from '../../sandbox.ts';
import { deploy } from '../chains/evm/contracts.ts';
import { signerOf } from '../chains/evm/signatures.ts';
import { mint, transfer } from '../chains/ledger.ts';
import { withGaps } from '../gaps.ts';
import { depositWalletBatch, type TypedData } from '../money/signatures.ts';
import { PREDICTION_CASH } from '../tokens/catalogue.ts';
import { approveAsBefore } from './approvals.ts';
import {
  deployRelayHub,
  hashRelayedTransaction,
  type RelayedTransaction,
  relayedTransactionOf,
} from './relayedTransactions.ts';
import { hashOfSafe, type VenueCall } from './safeTransactions.ts';
import { openOutsideAccount, toCash, venueAccountOf, venueCashOf } from './venueAccount.ts';
import { deployVenueWallet, walletNonce } from './venueWallet.ts';

/** Venue accounts that were made outside the app, the keys that own them, and who has linked which. */

const SIGNATURE_TYPES = { magic_proxy: 1, safe: 2, deposit_wallet: 3 } as const;
type WalletType = keyof typeof SIGNATURE_TYPES;

interface OutsideAccount {
  address: Hex;
  /** Its name in `venueAccount.ts`. */
  holder: string;
  signer: Hex;
  walletType: WalletType;
  signatureType: number;
}

export interface LinkedAccount extends OutsideAccount {
  accountId: string;
}

/** Owns a Safe with $120 and a deposit wallet with $45. It is worth nothing anywhere else. */
export const TEST_PHRASE = 'melt route deer carry nuclear exit offer limit idea this rural bachelor';
/** The key of its first account, written out: deriving it would hold up every start. */
export const TEST_KEY: Hex = '0xa9d765d78df13bf0b3e292800821b31123233f6403f8e706d5d7bbea32be5789';

/** Owns an account that was made on the venue with an email address. The venue's own page hands it out. */
export const EXPORTED_KEY: Hex = `0x${digest('exported test key')}`;

const outsideAccounts = defineState((sandbox) => {
  deploySafeFactory(sandbox);
  deployRelayHub(sandbox);
  const signer = privateKeyToAddress(TEST_KEY);
  return [
    open(sandbox, signer, 'safe', 120),
    open(sandbox, signer, 'deposit_wallet', 45),
    open(sandbox, privateKeyToAddress(EXPORTED_KEY), 'magic_proxy', 60),
  ];
});
const links = defineState(() => new Map<string, LinkedAccount[]>());

const addressOf = (signer: string, walletType: WalletType): Hex =>
  getAddress(`0x${digest('outside account', signer.toLowerCase(), walletType).slice(0, 40)}`);

const SAFE_FACTORY = '0xaacFeEa03eb1561C4e67d661e40682Bd20E3541b';
const SAFE_FACTORY_ABI = parseAbi(['function computeProxyAddress(address user) view returns (address)']);

/** Makes the venue's Safes, and says where somebody's is, or would be. */
const deploySafeFactory = (sandbox: Sandbox): void =>
  deploy(sandbox, 'polygon', SAFE_FACTORY, ({ data }) => {
    const [owner] = decodeFunctionData({ abi: SAFE_FACTORY_ABI, data }).args;
    return pad(addressOf(owner, 'safe'));
  });

function open(
  sandbox: Sandbox,
  signer: string,
  walletType: WalletType,
  dollars: number,
  address = addressOf(signer, walletType),
): OutsideAccount {
  const holder = openOutsideAccount(sandbox, address);
  mint(sandbox, 'polygon', address, PREDICTION_CASH, toCash(dollars));
  approveAsBefore(sandbox, address);
  if (walletType === 'safe') deployVenueWallet(sandbox, address, signer);
  return {
    address,
    holder,
    signer: getAddress(signer),
    walletType,
    signatureType: SIGNATURE_TYPES[walletType],
  };
}

/**
 * The venue gives an account a deposit wallet in place of its Safe or proxy, and moves its cash there. Whoever has linked it
 * finds it under the same id.
 */
export function moveToDepositWallet(sandbox: Sandbox, { holder }: Pick<OutsideAccount, 'holder'>): void {
  const linked = [...links(sandbox).values()].flat();
  const same = [...outsideAccounts(sandbox), ...linked].filter((account) => account.holder === holder);
  const [before] = same;
  if (!before) throw new Error(`There is no account ${holder}`);
  const { total: amount } = venueCashOf(sandbox, holder);
  const moved = open(
    sandbox,
    before.signer,
    'deposit_wallet',
    0,
    addressOf(before.address, 'deposit_wallet'),
  );
  transfer(sandbox, {
    chain: 'polygon',
    asset: PREDICTION_CASH,
    from: before.address,
    to: moved.address,
    amount,
  });
  for (const account of same) Object.assign(account, moved);
}

/** The accounts that this address owns, or the one that it is. */
export const detectAccounts = (sandbox: Sandbox, source: string): OutsideAccount[] =>
  outsideAccounts(sandbox).filter(({ signer, address }) =>
    [signer.toLowerCase(), address.toLowerCase()].includes(source.toLowerCase()),
  );

export const linkedAccountsOf = (sandbox: Sandbox, personId: string): LinkedAccount[] =>
  links(sandbox).get(personId) ?? [];

/** Linking again changes nothing. */
export function linkAccounts(
  sandbox: Sandbox,
  personId: string,
  accounts: OutsideAccount[],
): LinkedAccount[] {
  const before = linkedAccountsOf(sandbox, personId);
  const linked = accounts.map(
    (one) =>
      before.find(({ holder }) => holder === one.holder) ?? {
        ...one,
        accountId: stableId('linked account', personId, one.holder),
      },
  );
  links(sandbox).set(personId, [...new Set([...before, ...linked])]);
  return linked;
}

export function unlinkAccount(sandbox: Sandbox, personId: string, accountId: string): void {
  const rest = linkedAccountsOf(sandbox, personId).filter((account) => account.accountId !== accountId);
  links(sandbox).set(personId, rest);
}

export function needLinkedAccount(sandbox: Sandbox, personId: string, accountId: unknown): LinkedAccount {
  const account = linkedAccountsOf(sandbox, personId).find((one) => one.accountId === accountId);
  if (!account) throw new Refusal(404, 'LINKED_ACCOUNT_NOT_FOUND', 'This account is not linked.');
  return account;
}

/** The venue authenticates a key, and with it all of the key's accounts. */
export function authenticateSigner(sandbox: Sandbox, signer: string): void {
  for (const { holder } of detectAccounts(sandbox, signer))
    venueAccountOf(sandbox, holder).isAuthorized = true;
}

export const linkedAccountRecord = (sandbox: Sandbox, account: LinkedAccount) =>
  withGaps(
    {
      accountId: account.accountId,
      accountAddress: account.address,
      funderAddress: account.address,
      signerAddress: account.signer,
      signatureType: account.signatureType,
      walletType: account.walletType,
      ownershipStatus: 'verified',
      providerAuthentication: venueAccountOf(sandbox, account.holder).isAuthorized ? 'ready' : 'required',
      canSign: true,
      label: `Polymarket ${account.address.slice(0, 6)}…${account.address.slice(-4)}`,
    },
    account.accountId,
    { label: undefined },
  );

/** What an owner is asked to sign: typed data, or a hash as a personal message. */
export type ToSign = { typedData: TypedData } | { hashToSign: Hex; relayedTransaction?: RelayedTransaction };

interface WalletBatch {
  wallet: string;
  deadline: number;
  calls: readonly VenueCall[];
}

/** Only a deposit wallet takes a batch as typed data. The older kinds take a hash. */
export function batchFor(
  sandbox: Sandbox,
  { walletType, signer }: { walletType: WalletType; signer: string },
  { wallet, deadline, calls }: WalletBatch,
): ToSign {
  const nonce = walletNonce(sandbox, wallet);
  if (walletType === 'safe') return { hashToSign: hashOfSafe(wallet as Hex, calls, nonce) };
  if (walletType === 'deposit_wallet') {
    return { typedData: depositWalletBatch(wallet, String(nonce), String(deadline), calls) };
  }
  // A hash alone would not say what it is for.
  const relayedTransaction = relayedTransactionOf(signer as Hex, calls, walletNonce(sandbox, signer));
  return { hashToSign: hashRelayedTransaction(relayedTransaction), relayedTransaction };
}

export const modeOf = (toSign: ToSign) => ('typedData' in toSign ? 'typed_data' : 'message');

export function needSignedBy(signer: string, toSign: ToSign, signature: Json[string]): void {
  const hash =
    'typedData' in toSign ? hashTypedData(toSign.typedData) : hashMessage({ raw: toSign.hashToSign });
  if (signerOf(hash, String(signature) as Hex)?.toLowerCase() !== signer.toLowerCase()) {
    throw new Refusal(400, 'SIGNATURE_INVALID', 'The signature is not valid for this account.');
  }
}
