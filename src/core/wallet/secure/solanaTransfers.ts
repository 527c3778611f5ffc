import { SOL_DECIMALS } from '@/core/chains/nativeSol';
import { isNativeGasToken } from '@/core/chains/nativeTokens';
import type { SolanaTransfer } from '@/core/chains/solana/compareMessages';
import { guardLegacySolanaSponsorshipBeforeSend } from '@/core/chains/solana/legacySponsorshipGuard';
import { onlySolanaTransfer } from '@/core/chains/solana/messageReviews';
import type { NuvraSDK } from '@/core/sdk/NuvraSDK';
import { noteOwner } from '@/core/session/owner';
import { ChainOperationWriteError } from '../operations/ChainOperationWriteError';
import { prepareChainWrite } from '../operations/prepareChainWrite';
import { resolveChainWriteMode, submitPreparedSolanaOperation } from '../operations/submitOperation';
import { releaseChainWriteAttempt } from '../operations/writeAttempts';
import { getCurrentWalletType } from '../walletType';
import { toBaseUnits } from './enteredAmount';
import type { SolanaTransferReview, TransferRequest, TransferResult, TransferToken } from './transferRecords';

const loadSolana = () => import('@/core/chains/solana/SolanaService');

/** Tokens of which the backend can send all there is, paying the fee itself. */
const SENT_WHOLE = new Set([
  'EPjFWdd5AufqSSqeM2qN1xzybapC8G4wEGGkZwyTDt1v',
  'Es9vMFrzaCERmJfrF4H2FYD4KCoNkY11McCe8BenwNYB',
]);

type SolanaAsset = { chain: 'solana'; kind: 'native' } | { chain: 'solana'; kind: 'token'; address: string };

function assetOf({ address, extensions, ...token }: TransferToken): SolanaAsset {
  const key = extensions?.assetKeyV2?.chain === 'solana' ? extensions.assetKeyV2 : undefined;
  const isNative = key ? key.kind === 'native' : isNativeGasToken({ ...token, address }, 'solana');
  if (isNative) return { chain: 'solana', kind: 'native' };
  return { chain: 'solana', kind: 'token', address: (key?.kind === 'token' && key.address) || address };
}

/** Whether the backend pays for sending it, so that the whole balance can go. */
export function isSponsoredSolanaAsset(token: TransferToken): boolean {
  const asset = assetOf(token);
  return asset.kind === 'native' || SENT_WHOLE.has(asset.address);
}

/** A record without decimals says nothing about them: then the mint itself is asked. */
async function decimalsOf(token: TransferToken, asset: SolanaAsset): Promise<number> {
  if (typeof token.decimals === 'number') return token.decimals;
  if (asset.kind === 'native') return SOL_DECIMALS;
  return (await loadSolana()).solanaService.getTokenDecimals(asset.address);
}

/** A transfer as the person sees it, in the words of the chain. */
export async function describeSolanaTransfer({
  token,
  amount,
  senderAddress: wallet,
  recipientAddress: recipient,
}: TransferRequest): Promise<SolanaTransfer> {
  const asset = assetOf(token);
  const mint = asset.kind === 'token' ? asset.address : undefined;
  const decimals = await decimalsOf(token, asset);
  return { wallet, recipient, mint, decimals, amount: toBaseUnits(amount, decimals) };
}

/**
 * Has the backend prepare a transfer, for the person to look at. The same transfer prepared again is the same
 * operation, so it cannot be sent twice. Null without a chain platform.
 */
export async function prepareSolanaTransfer(
  sdk: NuvraSDK,
  request: TransferRequest,
  {
    sendMax,
    isNew = false,
  }: {
    sendMax: boolean;
    /** Another one is wanted when one like it has arrived. Only for who keeps a record of what is on its way. */
    isNew?: boolean;
  },
): Promise<SolanaTransferReview | null> {
  const owner = noteOwner();
  const mode = await resolveChainWriteMode(sdk);
  await owner.settle(guardLegacySolanaSponsorshipBeforeSend(sdk.gasless));
  if (mode === 'legacy') return null;
  if (!sdk.chainPlatform) throw new Error('Chain platform transfer service is unavailable.');

  const asset = assetOf(request.token);
  const transfer = await owner.settle(describeSolanaTransfer(request));
  const { wallet, recipient, mint = '' } = transfer;
  const amountRaw = String(transfer.amount);
  const isWhole = sendMax && getCurrentWalletType() === 'mpc' && SENT_WHOLE.has(mint);
  const attemptScope = [
    'solana-transfer-v2',
    wallet,
    asset.kind,
    mint,
    recipient,
    isWhole ? 'max' : amountRaw,
  ].join('|');
  const wanted = isWhole ? ({ asset, recipient, sendMax: true } as const) : { asset, recipient, amountRaw };
  const { chainPlatform } = sdk;
  const { prepared, submitIdempotencyKey } = await prepareChainWrite({
    scope: attemptScope,
    prefix: 'solana-transfer-v2',
    prepare: (key) => owner.settle(chainPlatform.prepareSolanaTransfer(wanted, key)),
    isNew,
  });
  const { senderAmountRaw } = prepared;
  return {
    prepared,
    attemptScope,
    submitIdempotencyKey,
    // How much "all there is" is, only the backend knows. The person is shown what it says.
    transfer: { ...transfer, ...(isWhole && senderAmountRaw && { amount: BigInt(senderAmountRaw) }) },
  };
}

/** Signs and submits what was prepared, and follows it until it is verified on chain. */
export async function executePreparedSolanaTransfer(
  sdk: NuvraSDK | null,
  { prepared, attemptScope, submitIdempotencyKey, transfer }: SolanaTransferReview,
  expectedSigner: string,
): Promise<TransferResult> {
  if (!sdk?.chainPlatform) throw new Error('Chain platform transfer service is unavailable.');
  try {
    const { transactionHash, operationId, operationState, settling } = await submitPreparedSolanaOperation({
      sdk,
      prepared,
      expectedSigner,
      submitIdempotencyKey,
      review: onlySolanaTransfer(transfer),
      context: { reason: 'transaction' },
    });
    releaseChainWriteAttempt(attemptScope, submitIdempotencyKey);
    return {
      success: true,
      txHash: transactionHash,
      operationId,
      operationState,
      safeToRetry: false,
      settling,
    };
  } catch (error) {
    if (!(error instanceof ChainOperationWriteError)) throw error;
    const { safeToRetry, transactionHash, operationId, operationState, message } = error;
    // Otherwise trying again has to find the same operation.
    if (safeToRetry) releaseChainWriteAttempt(attemptScope, submitIdempotencyKey);
    return {
      success: false,
      txHash: transactionHash,
      error: message,
      broadcast: !safeToRetry,
      operationId,
      operationState,
      safeToRetry,
      settling: false,
    };
  }
}

/** An unsigned transfer of SOL; without a fee payer the sender pays. */
export async function buildSolTransferTransaction(
  sender: string,
  recipient: string,
  amount: string | number,
  feePayer: string = sender,
): Promise<Uint8Array> {
  const lamports = toBaseUnits(amount, SOL_DECIMALS);
  const [{ solanaService }, { buildSolTransfer }] = await Promise.all([
    loadSolana(),
    import('@/core/chains/solana/transfers'),
  ]);
  const { transaction } = await buildSolTransfer(solanaService, { sender, recipient, lamports, feePayer });
  return transaction.serialize();
}

/** An unsigned transfer of a token, which also opens the recipient's account for it if need be. */
export async function buildSplTokenTransferTransaction(
  sender: string,
  recipient: string,
  amount: string | number,
  token: TransferToken,
  feePayer: string = sender,
): Promise<Uint8Array> {
  const [{ solanaService }, { buildTokenTransfer }] = await Promise.all([
    loadSolana(),
    import('@/core/chains/solana/transfers'),
  ]);
  const mint = token.address;
  const decimals = await decimalsOf(token, { chain: 'solana', kind: 'token', address: mint });
  const transfer = { sender, recipient, mint, decimals, amount: toBaseUnits(amount, decimals), feePayer };
  return (await buildTokenTransfer(solanaService, transfer)).transaction.serialize();
}
