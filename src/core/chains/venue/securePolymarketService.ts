import type { SignableMessage } from 'viem';
import { useAuthStore } from '@/core/auth/authStore';
import { isRecord, parseNumeric, readRecord, readText, type UnknownRecord } from '@/core/records';
import { provesNothingMoved } from '@/core/refusals';
import { isRefusalStatus } from '@/core/sdk/NuvraError';
import { noteOwner } from '@/core/session/owner';
import { translate } from '@/core/translate';
import { MPCAuthExpiredError } from '@/core/wallet/mpcErrors';
import { toBaseUnits } from '@/core/wallet/secure/enteredAmount';
import { NO_SDK, secureCoreService } from '@/core/wallet/secure/secureCoreService';
import { sendPolygonTransaction } from '@/core/wallet/secure/sends/sendPaidEvm';
import type { EvmAccount, SignerContext } from '@/core/wallet/signing/evmAccount';
import { NotReviewedError, type Review } from '@/core/wallet/signing/review';
import { sameEvmAddress } from '@/core/wallet/signing/sameEvmAddress';
import type { TypedDataToSign } from '@/core/wallet/signing/signWithMPC';
import { onlyApproval } from '../evm/callReviews';
import { polygonService } from '../evm/PolygonService';
import { describeStillProcessing, TransactionOutcomeError } from '../outcome';
import type { NoteLeaving } from '../sendTrace';
import { BusyWalletError, isWalletBusy, mayBeUnderWay, repeatWhileBusy } from './busyWallet';
import { type DepositWalletTypedData, normalizeDepositWalletTypedData } from './depositWallet';
import { buildPolymarketOrderTypedData, type PolymarketOrderToSign } from './orderTypedData';
import { POLYMARKET_CHAIN_ID, POLYMARKET_CONTRACTS } from './polymarket';
import { endTurn, LateArrivalError, readLastBlock, settleRefusal, takeTurn } from './refusedBatches';
import { readSafeNonce, reviewSafeHash } from './safeTransactions';
import { checkSessionKeyApproval, type SessionKeyApproval } from './sessionKeyApproval';
import { postWalletTransaction } from './venueBackend';
import {
  buildPusdTransfer,
  buildPusdUnwrapAndUsdceTransferTransactions,
  type VenueWalletCall,
} from './walletCalls';
import {
  type ReviewedCalls,
  reviewBatch,
  reviewWalletCreation,
  theseCalls,
  venueApprovals,
} from './walletReviews';

/** What became of moving money. With the outcome "unknown" it may have happened: nobody may send it again. */
export type VenueTransferResult =
  | { success: true; txHash: string }
  | {
      success: false;
      error: string;
      outcome?: 'unknown';
      /** Nothing has left, and `error` tells the person why: such as that something else was prepared than asked for. */
      isUnasked?: true;
    };

interface WalletTransactionRequest extends Partial<VenueWalletCall> {
  /** Several calls in one transaction, in place of one call. */
  transactions?: readonly VenueWalletCall[];
  /** The wallet that makes the calls; the person's usual one unless given. */
  proxyAddress?: string;
  /** Told once it is signed, before it can leave. */
  noteLeaving?: NoteLeaving;
}

/** What the tries of one payment share while the wallet is busy. */
interface Tries {
  lastBlock: ReturnType<typeof readLastBlock>;
  /** Why one of them was refused. */
  refusal?: unknown;
  /** The number of one of them, where the wallet may be busy with a copy of it. */
  underWay?: string;
}

const CONTEXT: SignerContext = { reason: 'transaction' };
const MAX_ALLOWANCE = 2n ** 256n - 1n;
const NO_MARKETS = 'Prediction markets unavailable';
const unknownOutcome = (): VenueTransferResult => ({
  success: false,
  error: describeStillProcessing(),
  outcome: 'unknown',
});

/** Every signature that the person's wallet gives to the prediction venue, and money out of their wallet there. */
class SecurePolymarketService {
  async signPolymarketOrder(
    order: PolymarketOrderToSign,
    review: Review<TypedDataToSign>,
    { account: given }: { account?: EvmAccount } = {},
  ): Promise<string> {
    secureCoreService.needSDK();
    const expected = getExpectedSigner();
    const account = given ?? (await getAccount());
    if (expected && !sameEvmAddress(account.address, expected)) {
      throw new Error('Polymarket signer does not match your active EVM wallet.');
    }
    return account.signTypedData(buildPolymarketOrderTypedData(order), review);
  }

  async signPolymarketCancellation(
    message: SignableMessage,
    review: Review<SignableMessage>,
  ): Promise<string> {
    secureCoreService.needSDK();
    return (await getAccount()).signMessage({ message }, review);
  }

  /** Makes sure of who signs; the caller says what was reviewed. */
  async signDepositWalletTypedData(
    typedData: DepositWalletTypedData,
    owner: string,
    review: Review<TypedDataToSign>,
  ): Promise<string> {
    if (!sameEvmAddress(getExpectedSigner(), owner)) {
      throw new Error('Withdrawal signing owner does not match the active account');
    }
    const account = await getAccount();
    if (!sameEvmAddress(account.address, owner)) {
      throw new Error('Withdrawal signer does not match the reviewed owner');
    }
    return account.signTypedData(normalizeDepositWalletTypedData(typedData), review);
  }

  async signCopySessionOwnerApproval(approval: SessionKeyApproval): Promise<string> {
    const { typedData, ownerAddress, depositWalletAddress } = approval;
    const wanted = await checkSessionKeyApproval(approval);
    const review = reviewBatch<TypedDataToSign>(theseCalls('session key', depositWalletAddress, [wanted]));
    return this.signDepositWalletTypedData(typedData, ownerAddress, review);
  }

  async signPredictionAccountTransfer(
    {
      signatureMode,
      typedData,
      hashToSign,
      safeTransaction,
    }: {
      signatureMode: string;
      typedData?: DepositWalletTypedData | null;
      hashToSign?: string | null;
      safeTransaction?: unknown;
    },
    reviewed: ReviewedCalls,
  ): Promise<string> {
    const expected = getExpectedSigner();
    if (!expected) throw new Error('Managed prediction signer is unavailable');
    if (signatureMode === 'typed_data' && typedData) {
      return this.signDepositWalletTypedData(typedData, expected, reviewBatch(reviewed));
    }
    if (signatureMode !== 'message' || !hashToSign) {
      throw new Error('This managed account action is not supported');
    }
    const account = await getAccount();
    if (!sameEvmAddress(account.address, expected)) {
      throw new Error('Managed prediction signer changed after review');
    }
    const told = { nonce: await readSafeNonce(reviewed.wallet ?? ''), ...readRecord(safeTransaction) };
    return signHash(account, hashToSign, reviewSafeHash(reviewed, told));
  }

  /** Gives the person a wallet on the venue, and its address. */
  async deployPolymarketProxy(): Promise<string> {
    const markets = secureCoreService.needSDK().predictionMarkets;
    if (!markets) throw new Error(NO_MARKETS);
    const owner = noteOwner();
    try {
      const account = await owner.settle(getAccount());
      const { address } = account;
      const prepared = await owner.settle(
        markets.getProxyDeploymentTypedData({ address, chainId: POLYMARKET_CHAIN_ID }),
      );
      const { domain, types, message } = prepared;
      const signature = await owner.settle(
        account.signTypedData(
          {
            domain: {
              name: domain.name,
              chainId: prepared.chainId ?? POLYMARKET_CHAIN_ID,
              verifyingContract: domain.verifyingContract as `0x${string}`,
            },
            types,
            primaryType: 'CreateProxy',
            message: {
              paymentToken: message.paymentToken,
              payment: BigInt(message.payment),
              paymentReceiver: message.paymentReceiver,
            },
          },
          reviewWalletCreation,
        ),
      );
      const deployed = await markets.submitProxyDeployment({
        address,
        signature,
        chainId: POLYMARKET_CHAIN_ID,
      });
      const proxyAddress = deployed.proxyAddress || prepared.proxyAddress;
      if (!proxyAddress) throw new Error('Failed to deploy proxy wallet - no proxy address returned');
      return proxyAddress;
    } catch (error) {
      throw error instanceof Error
        ? error
        : new Error(translate('tradingSetup.error.failed', 'Failed to enable trading.'));
    }
  }

  /** Lets the venue's contracts trade for the person's wallet there, once and for all. */
  async approveBatchedForPolymarket(): Promise<VenueTransferResult> {
    const sdk = secureCoreService.getSDK();
    if (!sdk) return failed(NO_SDK);
    const owner = noteOwner();
    let hasLeft = false;
    try {
      const prepared = await owner.settle(sdk.predictionMarkets.getBatchedApprovalTypedData());
      const { hashToSign, nonce, safeTransaction } = readSafeTransaction(
        prepared,
        'Batched approval request missing hash or nonce',
      );
      const account = await owner.settle(getAccount());
      const review = reviewSafeHash<SignableMessage>(venueApprovals(getVenueWallet()), safeTransaction);
      const signature = await owner.settle(signHash(account, hashToSign, review));
      hasLeft = true;
      const { hash } = await sdk.predictionMarkets.executeBatchedApproval(signature, nonce);
      return hash ? { success: true, txHash: hash } : failed('Batched approval failed - no transaction hash');
    } catch (error) {
      return hasLeft && !provesNothingMoved(error)
        ? unknownOutcome()
        : failedBy(error, 'Failed to approve for Polymarket');
    }
  }

  /** Lets a contract take USDC.e from the person's own wallet. */
  async approveUsdcOnPolygon(spender: string): Promise<VenueTransferResult> {
    const sdk = secureCoreService.getSDK();
    if (!sdk) return failed(NO_SDK);
    const owner = noteOwner();
    try {
      const { to, data, value } = await owner.settle(
        polygonService.getApproveData(POLYMARKET_CONTRACTS.USDCE, String(MAX_ALLOWANCE), spender),
      );
      const payload = { to, data, value };
      const review = onlyApproval(POLYMARKET_CONTRACTS.USDCE, spender, MAX_ALLOWANCE);
      const txHash = await sendPolygonTransaction({ sdk, payload, review, context: CONTEXT });
      return { success: true, txHash };
    } catch (error) {
      return failedBy(error, 'Failed to approve USDC');
    }
  }

  /** Makes calls from the person's wallet on the venue. The backend submits them; nobody waits for the chain. */
  async bridgeFromProxy(request: WalletTransactionRequest): Promise<VenueTransferResult> {
    const unavailable = whyUnavailable();
    if (unavailable) return failed(unavailable);
    const tries: Tries = { lastBlock: readLastBlock() };
    try {
      return await repeatWhileBusy(() => this.makeCalls(request, tries));
    } catch (error) {
      if (!(error instanceof BusyWalletError) || tries.underWay === undefined) {
        return failedBy(error, 'Failed to bridge from proxy');
      }
      // Whoever follows the payment tells its end. The next one needs no warning of it.
      endTurn(request.proxyAddress ?? getVenueWallet(), tries.underWay);
      return unknownOutcome();
    }
  }

  /** One try, which fails only when they were not made. */
  private async makeCalls(
    { to, data, value, transactions, proxyAddress, noteLeaving }: WalletTransactionRequest,
    tries: Tries,
  ): Promise<VenueTransferResult> {
    const owner = noteOwner();
    const request = { to, data, value, transactions, proxyAddress };
    const prepare = () => this.postWalletTransaction('/polymarket/wallet-tx/typed-data', request);
    const askForNonce = async () => nonceOf(await owner.settle(prepare()));
    const wallet = proxyAddress ?? getVenueWallet();
    const reviewed = theseCalls('venue wallet calls', wallet, transactions ?? [{ to, data, value }]);

    const prepared = await owner.settle(prepare());
    const nonce = nonceOf(prepared);
    const turn = await owner.settle(takeTurn(wallet, nonce, askForNonce));
    // After a refusal, it is the try before that has arrived, or that may still use its number.
    if (turn === 'late' && tries.refusal) return unknownOutcome();
    if (turn === 'late') throw new LateArrivalError();
    if (turn === 'not yet') throw tries.refusal ?? new NotReviewedError('nonce of a venue wallet', [nonce]);

    const account = await owner.settle(getAccount());
    const signed = await owner.settle(signPrepared(account, prepared, reviewed));
    const lastBlock = await owner.settle(tries.lastBlock);
    if (noteLeaving) await owner.settle(noteLeaving());
    const rivals = endTurn(wallet, nonce);
    try {
      const { hash } = await this.postWalletTransaction('/polymarket/wallet-tx/execute', {
        ...request,
        ...signed,
        walletType: prepared.walletType,
      });
      const txHash = readText(hash);
      return txHash ? { success: true, txHash } : unknownOutcome();
    } catch (error) {
      const isRefused = isWalletBusy(error) || (isRecord(error) && isRefusalStatus(error.status));
      if (!isRefused) return unknownOutcome();
      const [calls = []] = reviewed.known ?? [];
      const batch = { nonce, deadline: deadlineOf(prepared), calls, lastBlock, rivals };
      if ((await settleRefusal(wallet, batch, askForNonce)) === 'unknown') return unknownOutcome();
      tries.refusal = error;
      if (mayBeUnderWay(error)) tries.underWay = nonce;
      throw error;
    }
  }

  /** Sends venue cash, given in base units. */
  async transferPusdRawFromProxy(
    to: string,
    amountRaw: string | number | bigint,
    proxyAddress?: string,
  ): Promise<VenueTransferResult> {
    const unavailable = whyUnavailable();
    if (unavailable) return failed(unavailable);
    const owner = noteOwner();
    try {
      const call = await owner.settle(buildPusdTransfer(to, amountRaw));
      const result = await this.bridgeFromProxy({ ...call, proxyAddress });
      return named(result, 'Transfer transaction failed - no transaction hash');
    } catch (error) {
      return failedBy(error, 'Failed to transfer pUSD from proxy');
    }
  }

  /** Sends venue cash, given in dollars. */
  async transferPusdFromProxy(to: string, amount: string | number): Promise<VenueTransferResult> {
    return this.transferPusdRawFromProxy(to, toPusdUnits(amount));
  }

  /** The older name of the same. */
  transferUsdcFromProxy(to: string, amount: string | number): Promise<VenueTransferResult> {
    return this.transferPusdFromProxy(to, amount);
  }

  /** Turns venue cash into USDC.e and sends it to somebody who takes only that. */
  async unwrapPusdAndTransferUsdceFromProxy(
    recipientAddress: string,
    amountRaw: string | number | bigint,
    proxyAddress: string | null | undefined,
    noteLeaving?: NoteLeaving,
  ): Promise<VenueTransferResult> {
    const unavailable = whyUnavailable();
    if (unavailable) return failed(unavailable);
    if (!proxyAddress) return failed('Missing proxy address');
    const owner = noteOwner();
    try {
      const request = { proxyAddress, recipientAddress, amountRaw };
      const transactions = await owner.settle(buildPusdUnwrapAndUsdceTransferTransactions(request));
      const result = await this.bridgeFromProxy({ proxyAddress, transactions, noteLeaving });
      return named(result, 'Unwrap and transfer transaction failed - no transaction hash');
    } catch (error) {
      return failedBy(error, 'Failed to prepare pUSD withdrawal');
    }
  }

  async postWalletTransaction(path: string, body: object): Promise<UnknownRecord> {
    return postWalletTransaction(secureCoreService.needSDK().getConfig().baseUrl, path, body);
  }
}

export const securePolymarketService = new SecurePolymarketService();

function whyUnavailable(): string | undefined {
  const sdk = secureCoreService.getSDK();
  if (!sdk) return NO_SDK;
  return sdk.predictionMarkets ? undefined : NO_MARKETS;
}

const getAccount = (): Promise<EvmAccount> =>
  secureCoreService.getEvmAccountForSigning(CONTEXT, getExpectedSigner());

/** The wallet in the signed-in person's profile: nobody else may sign for them. */
const getExpectedSigner = (): string | undefined => useAuthStore.getState().user?.bnbWallet || undefined;

/** The wallet on the venue that they trade from. */
const getVenueWallet = (): string | undefined =>
  useAuthStore.getState().user?.polymarketProxyAddress || undefined;

const signHash = (account: EvmAccount, hash: string, review: Review<SignableMessage>): Promise<string> =>
  account.signMessage({ message: { raw: hash as `0x${string}` } }, review);

/** 0 is a nonce like any other. */
const isPresent = (value: unknown): boolean => value !== undefined && value !== null && value !== '';

/** The nonce that is signed with a prepared transaction, whichever kind of wallet it is for. */
const nonceOf = ({ typedData, safeTransaction }: UnknownRecord): string =>
  String((readRecord(readRecord(typedData)?.message) ?? readRecord(safeTransaction))?.nonce);

/** The deadline that is signed with it. Older wallets have none. */
const deadlineOf = ({ typedData }: UnknownRecord): number | undefined =>
  parseNumeric(readRecord(readRecord(typedData)?.message)?.deadline);

function readSafeTransaction(prepared: object, complaint: string) {
  const { hashToSign, safeTransaction } = prepared as UnknownRecord;
  const nonce = isRecord(safeTransaction) ? safeTransaction.nonce : undefined;
  const hash = readText(hashToSign);
  if (!hash || !isPresent(nonce)) throw new Error(complaint);
  return { hashToSign: hash, nonce: String(nonce), safeTransaction };
}

/** Signs in the way of the wallet's kind. */
async function signPrepared(
  account: EvmAccount,
  prepared: UnknownRecord,
  reviewed: ReviewedCalls,
): Promise<{ signature: string; nonce: string; deadline?: string }> {
  const { walletType, typedData, nonce, deadline } = prepared;
  if (walletType !== 'deposit' && !isPresent(typedData)) {
    const safe = readSafeTransaction(prepared, 'Safe transaction request missing hash or nonce');
    const review = reviewSafeHash<SignableMessage>(reviewed, safe.safeTransaction);
    return { signature: await signHash(account, safe.hashToSign, review), nonce: safe.nonce };
  }
  if (!isRecord(typedData) || !isPresent(nonce) || !isPresent(deadline)) {
    throw new Error('Deposit wallet transaction request missing typed data, nonce, or deadline');
  }
  const batch = normalizeDepositWalletTypedData(typedData as unknown as DepositWalletTypedData);
  return {
    signature: await account.signTypedData(batch, reviewBatch(reviewed)),
    nonce: String(nonce),
    deadline: String(deadline),
  };
}

/** Dollars in base units; 0, which nobody can send, for what is no amount. */
function toPusdUnits(amount: string | number): bigint {
  try {
    return toBaseUnits(amount, 6);
  } catch {
    return 0n;
  }
}

const failed = (error: string): VenueTransferResult => ({ success: false, error });

/** Whose session is over has to sign in again, whatever they were doing. */
function failedBy(error: unknown, otherwise: string): VenueTransferResult {
  if (error instanceof MPCAuthExpiredError) throw error;
  const result = { success: false, error: (error instanceof Error && error.message) || otherwise } as const;
  const tellsWhy = [NotReviewedError, LateArrivalError, BusyWalletError].some(
    (kind) => error instanceof kind,
  );
  if (tellsWhy) return { ...result, isUnasked: true };
  const mayHappen = error instanceof TransactionOutcomeError && error.outcome === 'unknown';
  return mayHappen ? { ...result, outcome: 'unknown' } : result;
}

/** A failure under the name of what was wanted; what may have happened is not called one. */
const named = (result: VenueTransferResult, failure: string): VenueTransferResult =>
  result.success || result.outcome === 'unknown' || result.isUnasked ? result : failed(failure);
