import { noteOwner } from '@/core/session/owner';
import { getReadyForAction, type MPCReadiness } from '../../readiness';
import { SEED_PHRASE_UNSUPPORTED_MESSAGE } from '../../signing/evmAccount';
import type { WalletChain } from '../../walletChain';
import { getCurrentWalletType } from '../../walletType';

/** The first step of everything that is sent: there is a wallet that can sign, and its person is still there. */
export async function openWallet(chain: WalletChain): Promise<MPCReadiness> {
  if (getCurrentWalletType() !== 'mpc') throw new Error(SEED_PHRASE_UNSUPPORTED_MESSAGE);
  return noteOwner().settle(getReadyForAction({ chain }));
}
