import { selectBnbWallet, useAuthStore } from '@/core/auth/authStore';
import { noteOwner, type WorkOwner } from '@/core/session/owner';
import { translate } from '@/core/translate';
import { useMPCStore } from '@/core/wallet/mpcStore';
import type { EvmAccount } from '@/core/wallet/signing/evmAccount';
import { Review } from '@/core/wallet/signing/review';
import { sameEvmAddress } from '@/core/wallet/signing/sameEvmAddress';
import type { EvmSignature, TypedDataToSign } from '@/core/wallet/signing/signWithMPC';
import { hyperliquidNetwork } from '../network';

export const signerMismatch = () =>
  new Error(
    translate('hyperliquid.signerMismatch', 'Hyperliquid signer does not match the selected account.'),
  );

/** The wallet that would sign now; the profile's until the wallets are loaded. */
export const activeSignerAddress = (): string | null =>
  useMPCStore.getState().wallets.evm?.address ?? selectBnbWallet(useAuthStore.getState());

/** Notes the person, their wallet and the network. Work for the exchange ends when any of them changes. */
export const noteSigner = (): WorkOwner =>
  noteOwner({ account: () => `${hyperliquidNetwork()} ${activeSignerAddress()?.toLowerCase()}` });

/** The same for work that names its owner, who may have left before it begins. */
export function noteSignerFor(owner: string): WorkOwner {
  if (!sameEvmAddress(owner, activeSignerAddress())) throw signerMismatch();
  return noteSigner();
}

export type TypedData = Parameters<EvmAccount['signTypedData']>[0];
export type TypedDataSigner = Pick<EvmAccount, 'address' | 'signTypedData'>;

/** A signer that gives no signature once the work has lost its owner, so that nothing is sent either. */
export const guardSigner = (signer: TypedDataSigner, work: WorkOwner): TypedDataSigner => ({
  address: signer.address,
  async signTypedData(data, review) {
    work.assertCurrent();
    return work.settle(signer.signTypedData(data, review));
  },
});

/** What actions for the exchange are signed for, by an owner or, in the owner's place, by an agent. */
const ACTION_DOMAINS: readonly unknown[] = ['HyperliquidSignTransaction', 'Exchange'];

/**
 * For actions that the app itself puts together out of what the person has done: there is no other account of them.
 * Whatever a backend has prepared needs a review of its own.
 */
export const ownAction = new Review<TypedDataToSign>('Hyperliquid action', ({ domain }) => [
  !ACTION_DOMAINS.includes(domain.name) && `domain ${domain.name}`,
]);

/** A wallet as the exchange's library takes it. */
export interface ActionWallet {
  address: `0x${string}`;
  /** A property, so that a signer which asks for a review is none. */
  signTypedData: (data: TypedDataToSign) => Promise<EvmSignature>;
}

/** The library forms the actions that its client is asked for, and has them signed here. */
export const toActionWallet = (signer: TypedDataSigner): ActionWallet => ({
  address: signer.address,
  signTypedData: (data) => signer.signTypedData(data, ownAction),
});
