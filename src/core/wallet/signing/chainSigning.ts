import { base64 } from '@scure/base';
import { MPCWalletConnector } from '../MPCWalletConnector';
import type { EvmTransactionRequest, SignedEvmTransaction } from '../mpc/evm/transaction';
import { MPCWalletNotFoundError } from '../mpcErrors';
import { useMPCStore } from '../mpcStore';
import { ensureMPCReadyForAction, withMPCAuthRetry } from '../readiness';
import type { WalletChain } from '../walletChain';
import type { Review } from './review';

/** Signs a serialised transaction message; the answer is the 64-byte signature in base64. */
export async function signSolanaTransactionWithMPC(
  message: Uint8Array,
  review: Review<Uint8Array>,
): Promise<string> {
  const reviewed = (await review.pass(message)).as((bytes) => base64.encode(bytes));
  return signOn('solana', (connector) => connector.signTransaction('solana', reviewed));
}

export const signSolanaMessageWithMPC = (message: string | Uint8Array, review: Review<string | Uint8Array>) =>
  signMessageOn('solana', message, review);

export async function signEVMTransactionWithMPC(
  transaction: EvmTransactionRequest,
  review: Review<EvmTransactionRequest>,
): Promise<SignedEvmTransaction> {
  const reviewed = await review.pass(transaction);
  return signOn('evm', (connector) => connector.signEVMTransaction(reviewed));
}

export const signEVMMessageWithMPC = (message: string | Uint8Array, review: Review<string | Uint8Array>) =>
  signMessageOn('evm', message, review);

export const getMPCEVMAddress = (): string | null => useMPCStore.getState().wallets.evm?.address ?? null;

async function signMessageOn(
  chain: WalletChain,
  message: string | Uint8Array,
  review: Review<string | Uint8Array>,
): Promise<string> {
  const reviewed = await review.pass(message);
  return signOn(chain, (connector) => connector.signMessage(chain, reviewed));
}

function signOn<Result>(
  chain: WalletChain,
  sign: (connector: MPCWalletConnector) => Promise<Result>,
): Promise<Result> {
  return withMPCAuthRetry(async () => {
    const readiness = await ensureMPCReadyForAction({ chain });
    const connector = MPCWalletConnector.getInstance();
    if (readiness.type !== 'ready' || !connector.getWalletInfo(chain).walletId) {
      throw new MPCWalletNotFoundError(chain);
    }
    return sign(connector);
  });
}
