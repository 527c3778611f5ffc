import { useAuthStore } from '@/core/auth/authStore';
import { onlyCall } from '@/core/chains/evm/callReviews';
import { polygonService } from '@/core/chains/evm/PolygonService';
import type { NoteLeaving } from '@/core/chains/sendTrace';
import { ARBITRUM_CHAIN_KEY } from '@/core/chains/walletOnlyChains';
import { isRecord, readText } from '@/core/records';
import { APP_CHAIN } from '@/core/sdk/chains';
import type { NuvraSDK } from '@/core/sdk/NuvraSDK';
import { noteOwner } from '@/core/session/owner';
import { translate } from '@/core/translate';
import { MPCAuthExpiredError } from '../mpcErrors';
import { getReadyForAction } from '../readiness';
import type { SignerContext } from '../signing/evmAccount';
import { Review, type Reviewed } from '../signing/review';
import type { WalletChain } from '../walletChain';
import { type FailureRecord, failureRecord, notSent } from './failureRecord';
import {
  buildSolanaStep,
  RELAY_HYPERLIQUID,
  RELAY_SOLANA,
  type RelayStepItem,
  readEvmStep,
} from './relaySteps';
import { secureCoreService } from './secureCoreService';
import { sendEvmTransaction } from './sends/sendEvm';
import { sendPolygonTransaction, sendWalletOnlyEvmTransaction } from './sends/sendPaidEvm';
import { signAndSendSolanaTransaction } from './sends/signAndSendSolana';

type RelayStepResult = { success: true; txHash: string } | FailureRecord;

/** A step that has been compared, together with all others of its quote, with what the person pays. */
type Step = Reviewed<RelayStepItem>;
type Execute = (sdk: NuvraSDK, step: Step, noteLeaving?: NoteLeaving) => Promise<string>;

const CONTEXT: SignerContext = { reason: 'transaction' };
/** 0.05 POL: with less, a transaction may not be able to pay its gas. */
const LEAST_POL = 50_000_000_000_000_000n;

/** The executors by the bridge's own number for each chain. */
const executors: Readonly<Partial<Record<number, Execute>>> = {
  56: sponsored(APP_CHAIN.BSC),
  8453: sponsored(APP_CHAIN.BASE),
  4663: sponsored(APP_CHAIN.ROBINHOOD),
  137: async (sdk, step, noteLeaving) => {
    const call = callOf(sdk, step, noteLeaving);
    await noteOwner().settle(needPol());
    return sendPolygonTransaction(call);
  },
  42161: async (sdk, step, noteLeaving) =>
    sendWalletOnlyEvmTransaction({ ...callOf(sdk, step, noteLeaving), chain: ARBITRUM_CHAIN_KEY }),
  [RELAY_SOLANA]: async (sdk, { request: { data } }, noteLeaving) => {
    if (!isRecord(data) || !Array.isArray(data.instructions) || data.instructions.length === 0) {
      throw new Error('Invalid Solana step data: missing "instructions" field');
    }
    const owner = noteOwner();
    const payer = await owner.settle(findAddress('solana'));
    if (!payer) throw new Error('Solana wallet address unavailable');
    const base64Tx = await owner.settle(buildSolanaStep(data, payer));
    return signAndSendSolanaTransaction({ sdk, base64Tx, review: BUILT_HERE, noteLeaving, context: CONTEXT });
  },
};

/** The transaction was put together here, of instructions that have been compared. */
const BUILT_HERE = new Review<Uint8Array>('Relay step', () => []);

/**
 * Does one thing that a bridge's quote asks of the person's wallet, after `reviewRelaySteps` has looked at all of them.
 * Nobody waits until it is mined. `noteLeaving` is told once it is signed, before it can leave.
 */
async function executeRelayStep(
  step: Step,
  chainId: number,
  noteLeaving?: NoteLeaving,
): Promise<RelayStepResult> {
  const sdk = secureCoreService.getSDK();
  if (!sdk) return notSent('SDK not initialized');
  if (chainId === RELAY_HYPERLIQUID) return executeHyperliquidStep(step, noteLeaving);
  const execute = executors[chainId];
  if (!execute) return notSent(`Unsupported chain ID for Relay execution: ${chainId}`);
  try {
    return { success: true, txHash: await execute(sdk, step, noteLeaving) };
  } catch (error) {
    if (error instanceof MPCAuthExpiredError) throw error;
    const otherwise =
      chainId === RELAY_SOLANA
        ? translate('relay.solanaFailed', 'Solana transaction failed')
        : translate('relay.transactionFailed', 'Transaction failed');
    return failureRecord(error, reasonOf(error) ?? otherwise);
  }
}

/** A step on Hyperliquid is an action of the exchange, which is signed in its own way. */
async function executeHyperliquidStep(step: Step, noteLeaving?: NoteLeaving): Promise<RelayStepResult> {
  try {
    const { secureHyperliquidService } = await noteOwner().settle(
      import('@/core/hyperliquid/secure/secureHyperliquidService'),
    );
    return await secureHyperliquidService.executeHyperliquidRelayStep(step, noteLeaving);
  } catch (error) {
    if (error instanceof MPCAuthExpiredError) throw error;
    // The exchange may have got what it then did not answer.
    return {
      success: false,
      error: reasonOf(error) ?? translate('relay.transactionFailed', 'Transaction failed'),
      broadcast: true,
    };
  }
}

function sponsored(chain: string): Execute {
  return async (sdk, step, noteLeaving) =>
    sendEvmTransaction({ ...callOf(sdk, step, noteLeaving), chain, gaslessTxType: 'bridge' });
}

function callOf(sdk: NuvraSDK, step: Step, noteTrace?: NoteLeaving) {
  const payload = readEvmStep(step.request);
  if (!payload) throw new Error('Invalid step data: missing "to" or "data" fields');
  return {
    sdk,
    payload,
    review: onlyCall(payload, 'Relay step'),
    confirmations: 0,
    noteTrace,
    context: CONTEXT,
  };
}

async function needPol(): Promise<void> {
  const address = await findAddress('evm');
  if (!address) throw new Error('Wallet address unavailable');
  const balance = await polygonService.getBalance(address);
  if (balance >= LEAST_POL) return;
  const pol = (Number(balance) / 1e18).toFixed(6);
  throw new Error(
    translate(
      'relay.tooLittlePol',
      'Insufficient POL for gas. You need at least 0.05 POL. Current balance: {{pol}} POL',
      { pol },
    ),
  );
}

/** The wallet that will sign, or the profile's for people without one on the service. */
async function findAddress(chain: WalletChain): Promise<string | undefined> {
  const readiness = await getReadyForAction({ chain });
  if (readiness.type === 'ready') return readiness.wallet.address;
  const { user } = useAuthStore.getState();
  return (chain === 'evm' ? user?.bnbWallet : user?.solWallet) || undefined;
}

function reasonOf(error: unknown): string | undefined {
  if (typeof error !== 'object' || error === null) return undefined;
  const { message, reason } = error as Partial<Record<string, unknown>>;
  return readText(message) ?? readText(reason);
}

export const secureRelayService = { executeRelayStep };
