import { formatRawAmount } from '@/core/chains/decimalAmounts';
import { isNativeGasToken } from '@/core/chains/nativeTokens';
import type { SendTrace } from '@/core/chains/sendTrace';
import { onlySolanaTransfer } from '@/core/chains/solana/messageReviews';
import { isEvmCompatibleChain, isWalletOnlyNativeToken } from '@/core/chains/walletOnlyChains';
import { APP_CHAIN } from '@/core/sdk/chains';
import type { NuvraSDK } from '@/core/sdk/NuvraSDK';
import { noteOwner } from '@/core/session/owner';
import {
  getActiveEvmAccount,
  SEED_PHRASE_UNSUPPORTED_MESSAGE,
  type SignerContext,
} from '../signing/evmAccount';
import { getCurrentWalletType } from '../walletType';
import { toBaseUnits } from './enteredAmount';
import { notSent, securityFailure } from './failureRecord';
import { NO_SDK, secureCoreService } from './secureCoreService';
import { sendEvmAsset } from './sends/sendEvm';
import { sendPolygonAsset, sendWalletOnlyEvmAsset } from './sends/sendPaidEvm';
import { signAndSendSolanaTransaction } from './sends/signAndSendSolana';
import {
  buildSolTransferTransaction,
  buildSplTokenTransferTransaction,
  describeSolanaTransfer,
  executePreparedSolanaTransfer,
  prepareSolanaTransfer,
} from './solanaTransfers';
import { executeEvmProviderApproval, executeEvmTokenApproval } from './tokenApprovals';
import type { SolanaTransferReview, TransferRequest, TransferResult } from './transferRecords';

const CONTEXT: SignerContext = { reason: 'transaction' };

/** Sends money from the person's wallet to an address, on any chain. */
async function executeSecureTransfer(given: TransferRequest): Promise<TransferResult> {
  const sdk = secureCoreService.getSDK();
  if (!sdk) return notSent(NO_SDK);
  const { token, senderAddress, recipientAddress } = given;
  const amount = token && readAmount(given.amount, token.decimals);
  // On Solana a transfer is found by its operation: whoever keeps a record has had it prepared before.
  const isTraceable = token?.chainID !== APP_CHAIN.SOLANA || !given.noteTrace || given.preparedSolanaTransfer;
  if (!amount || !senderAddress || !recipientAddress || !isTraceable) {
    return notSent('Invalid transfer parameters');
  }
  const request = { ...given, amount };
  if (token.chainID === APP_CHAIN.SOLANA && !request.moonPayTransactionId) {
    let review = request.preparedSolanaTransfer;
    try {
      review ??= await prepareSolanaTransfer(sdk, request, { sendMax: false });
    } catch (error) {
      return securityFailure(error);
    }
    // It may have been prepared a while ago. What counts is whom the person has confirmed.
    if (review) review = { ...review, transfer: { ...review.transfer, recipient: recipientAddress } };
    if (review) return executePreparedSolanaTransfer(sdk, review, senderAddress);
  }
  let mayHaveLeft = given.noteTrace === undefined;
  const noteTrace = async (trace: SendTrace) => {
    await given.noteTrace?.(trace);
    mayHaveLeft = true;
  };
  try {
    const txHash = await send(sdk, { ...request, noteTrace });
    if (txHash) return { success: true, txHash };
    return { success: false, error: 'Transaction failed with no error', broadcast: true };
  } catch (error) {
    const failure = securityFailure(error);
    // Whatever has ended the work, such as a sign-out: traces are noted before anything is sent.
    return mayHaveLeft ? failure : notSent(failure.error);
  }
}

/**
 * The amount as one exact text, whichever chain reads it next; nothing for what is no positive amount. Decimals that
 * nobody knows yet are asked for later.
 */
function readAmount(amount: string | number, decimals: number | null | undefined): string | undefined {
  const places = decimals ?? 255;
  try {
    return formatRawAmount(toBaseUnits(amount, places), places);
  } catch {
    return undefined;
  }
}

async function send(sdk: NuvraSDK, request: TransferRequest): Promise<string> {
  const { token, amount, recipientAddress: recipient, gaslessFeeTreatment, noteTrace } = request;
  const { chainID: chain, address } = token;
  if (chain === APP_CHAIN.SOLANA) return executeSolanaTransferWithMPC(request);
  if (!isEvmCompatibleChain(chain)) throw new Error(`Unsupported chain: ${chain}`);
  // The chains' services send from the wallet that is there, which may be another person's by now.
  await getActiveEvmAccount({ expectedAddress: request.senderAddress });
  const asset = { sdk, recipient, amount, noteTrace, context: CONTEXT };
  switch (chain) {
    case APP_CHAIN.BSC:
    case APP_CHAIN.BASE:
    case APP_CHAIN.ROBINHOOD: {
      const tokenAddress = secureCoreService.isNativeEvmToken(token) ? undefined : address;
      const decimals = token.decimals ?? undefined;
      return sendEvmAsset({ ...asset, chain, tokenAddress, decimals, gaslessFeeTreatment });
    }
    case APP_CHAIN.POLYGON: {
      const tokenAddress = isNativeGasToken(token, chain) ? undefined : address;
      return sendPolygonAsset({ ...asset, tokenAddress, decimals: token.decimals });
    }
    default: {
      const tokenAddress = isWalletOnlyNativeToken(token) ? undefined : address;
      return sendWalletOnlyEvmAsset({ ...asset, chain, tokenAddress, decimals: token.decimals });
    }
  }
}

/** Builds, signs and sends a transfer on the device; gives its signature. */
async function executeSolanaTransferWithMPC(request: TransferRequest): Promise<string> {
  const sdk = secureCoreService.needSDK();
  if (getCurrentWalletType() !== 'mpc') throw new Error(SEED_PHRASE_UNSUPPORTED_MESSAGE);
  const { token, amount, senderAddress, recipientAddress, moonPayTransactionId } = request;
  const owner = noteOwner();
  let feePayer: string | undefined;
  if (moonPayTransactionId) {
    feePayer = (await sdk.gasless.getMoonPaySolanaConfig()).publicKey;
    if (!feePayer) throw new Error('The fee payer of this transfer is unavailable.');
  }
  const bytes = isNativeGasToken(token, APP_CHAIN.SOLANA)
    ? await buildSolTransferTransaction(senderAddress, recipientAddress, amount, feePayer)
    : await buildSplTokenTransferTransaction(senderAddress, recipientAddress, amount, token, feePayer);
  const { base64 } = await owner.settle(import('@scure/base'));
  const review = onlySolanaTransfer(await owner.settle(describeSolanaTransfer(request)));
  const base64Tx = base64.encode(bytes);
  return signAndSendSolanaTransaction({ sdk, base64Tx, review, moonPayTransactionId, context: CONTEXT });
}

export const secureTransferService = {
  executeSecureTransfer,
  /**
   * What the person reviews before they say yes; null when the transfer will be built on the device. One like it that
   * has arrived is not theirs: they want another.
   */
  prepareSolanaTransferForReview: async (
    request: TransferRequest,
    options: { sendMax: boolean },
  ): Promise<SolanaTransferReview | null> =>
    prepareSolanaTransfer(secureCoreService.needSDK(), request, { ...options, isNew: true }),
  executePreparedSolanaTransfer: (
    review: SolanaTransferReview,
    expectedSigner: string,
  ): Promise<TransferResult> =>
    executePreparedSolanaTransfer(secureCoreService.getSDK(), review, expectedSigner),
  executeSolanaTransferWithMPC,
  buildSolTransferTransaction,
  buildSplTokenTransferTransaction,
  executeEvmProviderApproval,
  executeEvmTokenApproval,
};
