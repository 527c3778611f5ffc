import { base64 } from '@scure/base';
import { MPCWalletConnector } from '../MPCWalletConnector';
import type { EvmTransactionRequest, SignedEvmTransaction } from '../mpc/evm/transaction';
import { MPCWalletNotFoundError } from '../mpcErrors';
import { useMPCStore } from '../mpcStore';
import { ensureMPCReadyForAction, withMPCAuthRetry } from '../readiness';
import type { WalletChain } from '../walletChain';

/** Signs a serialised transaction message; the answer is the 64-byte signature in base64. */
export const signSolanaTransactionWithMPC = (message: Uint8Array): Promise<string> =>
  signOn('solana', (connector) => connector.signTransaction('solana', base64.encode(message)));

export const signSolanaMessageWithMPC = (message: string | Uint8Array): Promise<string> =>
  signOn('solana', (connector) => connector.signMessage('solana', message));

export const signEVMTransactionWithMPC = (
  transaction: EvmTransactionRequest,
): Promise<SignedEvmTransaction> => signOn('evm', (connector) => connector.signEVMTransaction(transaction));

export const signEVMMessageWithMPC = (message: string | Uint8Array): Promise<string> =>
  signOn('evm', (connector) => connector.signMessage('evm', message));

export const getMPCEVMAddress = (): string | null => useMPCStore.getState().wallets.evm?.address ?? null;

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
