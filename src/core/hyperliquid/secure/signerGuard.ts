import { selectBnbWallet, useAuthStore } from '@/core/auth/authStore';
import { t } from '@/core/markets/translate';
import { noteOwner, type WorkOwner } from '@/core/session/owner';
import { useMPCStore } from '@/core/wallet/mpcStore';
import type { EvmAccount } from '@/core/wallet/signing/evmAccount';
import { sameEvmAddress } from '@/core/wallet/signing/sameEvmAddress';
import { hyperliquidNetwork } from '../network';

export const signerMismatch = () =>
  new Error(t('hyperliquid.signerMismatch', 'Hyperliquid signer does not match the selected account.'));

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
  async signTypedData(data) {
    work.assertCurrent();
    return work.settle(signer.signTypedData(data));
  },
});
