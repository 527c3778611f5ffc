import type { SignableMessage, TransactionSerializable } from 'viem';
import { noteOwner } from '@/core/session/owner';
import { MPCWalletConnector } from '../MPCWalletConnector';
import type { EvmTransactionRequest } from '../mpc/evm/transaction';
import { MPCAuthExpiredError } from '../mpcErrors';
import { type MPCWalletInfo, useMPCStore } from '../mpcStore';
import { getReadyForAction, withMPCAuthRetry } from '../readiness';
import { getCurrentWalletType } from '../walletType';
import { base64ToHex, hexToBase64, normalizeEvmSignature } from './evmSignature';
import type { Review, Reviewed } from './review';
import { sameEvmAddress } from './sameEvmAddress';
import type { EvmSignature, TypedDataToSign } from './signWithMPC';

export const SEED_PHRASE_UNSUPPORTED_MESSAGE = 'Seed-phrase wallets are no longer supported';

/** Why a signature is asked for. Nothing depends on it yet. */
export interface SignerContext {
  reason: 'transaction' | 'swap' | 'generic' | 'highRisk';
}

/** An EVM account whose every signature comes from one wallet, whatever becomes of the app's present one. */
export interface EvmAccount {
  address: `0x${string}`;
  /** Takes a request or a serialized unsigned transaction; gives the serialized signed one. */
  signTransaction(
    transaction: EvmTransactionRequest | string,
    review: Review<TransactionSerializable>,
  ): Promise<`0x${string}`>;
  signMessage(input: { message: SignableMessage }, review: Review<SignableMessage>): Promise<EvmSignature>;
  signTypedData(input: TypedDataToSign, review: Review<TypedDataToSign>): Promise<EvmSignature>;
}

/** The account that signs for the person; refused unless it is the one that the operation expects. */
export async function getActiveEvmAccount({
  expectedAddress,
}: {
  sdk?: unknown;
  context?: SignerContext;
  expectedAddress?: string;
} = {}): Promise<EvmAccount> {
  const isMPC = getCurrentWalletType() === 'mpc';
  const account = await (isMPC ? createMpcEvmAccount(expectedAddress) : createEoaEvmAccount());
  if (expectedAddress && !sameEvmAddress(account.address, expectedAddress)) {
    throw new Error('EVM signer does not match the active account');
  }
  return account;
}

export async function createEoaEvmAccount(): Promise<EvmAccount> {
  throw new Error(SEED_PHRASE_UNSUPPORTED_MESSAGE);
}

export async function createMpcEvmAccount(expectedAddress?: string): Promise<EvmAccount> {
  const owner = noteOwner();
  const readiness = await owner.settle(getReadyForAction({ chain: 'evm' }));
  if (readiness.type !== 'ready') throw new MPCAuthExpiredError();
  const connector = MPCWalletConnector.getInstance();
  let wallet: MPCWalletInfo | null = readiness.wallets.evm;
  if (expectedAddress && !sameEvmAddress(wallet.address, expectedAddress)) {
    const found = withMPCAuthRetry(() => connector.selectWalletForAddress('evm', expectedAddress));
    wallet = await owner.settle(found);
    if (wallet) useMPCStore.getState().actions.setWallets({ evm: wallet, solana: readiness.wallets.solana });
  }
  if (!wallet) throw new Error('No MPC EVM wallet found');
  if (expectedAddress && !sameEvmAddress(wallet.address, expectedAddress)) {
    throw new Error('MPC EVM signer does not match the active account');
  }
  await owner.settle(connector.setWalletId('evm', wallet.walletId));
  return accountOf(wallet);
}

function accountOf({ address, walletId }: MPCWalletInfo): EvmAccount {
  const owner = noteOwner();
  async function signDigest(digest: Reviewed<string>): Promise<EvmSignature> {
    owner.assertCurrent();
    const signature = await withMPCAuthRetry(() =>
      MPCWalletConnector.getInstance().signHashWithWalletId(walletId, digest.as(hexToBase64)),
    );
    return normalizeEvmSignature(base64ToHex(signature));
  }
  return {
    address: address as `0x${string}`,
    async signTransaction(transaction, review) {
      const { readUnsignedTransaction, recoverSender, unsignedHash, withSignature } = await import(
        './evmTransactions'
      );
      const unsigned = readUnsignedTransaction(transaction);
      const reviewed = await review.pass(unsigned);
      const signed = withSignature(unsigned, await signDigest(reviewed.as(unsignedHash)));
      if (!sameEvmAddress(await recoverSender(signed), address)) {
        throw new Error('MPC transaction signature was produced by the wrong EVM wallet');
      }
      return signed;
    },
    async signMessage({ message }, review) {
      const { hashMessage } = await import('viem/utils');
      return signDigest((await review.pass(message)).as((text) => hashMessage(text)));
    },
    async signTypedData(data, review) {
      const { hashTypedData, recoverAddress } = await import('viem/utils');
      const hash = (await review.pass(data)).as((typed) => hashTypedData(typed));
      const signature = await signDigest(hash);
      if (!sameEvmAddress(await recoverAddress({ hash: hash.request, signature }), address)) {
        throw new Error('MPC typed-data signature was produced by the wrong EVM wallet');
      }
      return signature;
    },
  };
}
