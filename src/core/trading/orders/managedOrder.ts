/*
 * Places an order from the managed account and words its failures for the person. The order is
 * first claimed in the platform's store, then the signing account and, on Polymarket, the deposit
 * wallet are readied, and `trade` prepares, signs and submits. Both the preparing and the
 * submitting run through `withSetupRepaired`, which adds a missing part of the setup and takes the
 * step again. The claim is given up on a result or a definite failure, but kept while the outcome
 * is unknown. The stored wallets are read anew where they are needed, since a step in between may
 * have changed them.
 */
import { captureHandledError } from '@/core/analytics/errors/handledErrors';
import { scheduleWalletBalanceRefresh } from '@/core/assets/portfolio/balanceRefresh';
import { useAuthStore } from '@/core/auth/authStore';
import type { PreparedOrder } from '@/core/predictions/trading/orders';
import { queryClient } from '@/core/query';
import { collectErrorText } from '@/core/refusals';
import { maybeRequestReview } from '@/core/reviewPrompt';
import { translate } from '@/core/translate';
import { expireMPCSession } from '@/core/wallet/expireMPCSession';
import { isMPCAuthExpiredError, MPCAuthExpiredError } from '@/core/wallet/mpcErrors';
import { secureCoreService } from '@/core/wallet/secure/secureCoreService';
import type { EvmAccount } from '@/core/wallet/signing/evmAccount';
import { NotReviewedError } from '@/core/wallet/signing/review';
import type { TypedDataToSign } from '@/core/wallet/signing/signWithMPC';
import { ensurePolymarketBuyBalance } from '../cash/buyBalance';
import { createIdempotencyKey } from '../idempotency';
import { MANAGED_ACCOUNT_ID } from '../linked/linkedAccountStore';
import { getPlatformService, type PredictionPlatformService } from '../platformService';
import { PredictionSelfExcludedError } from '../selfExclusion';
import { ensurePolymarketDepositWallet } from '../setup/managedSetup';
import { readOldSafe } from '../setup/oldSafe';
import { executePolymarketDepositApprovals, runPlatformAuth } from '../setup/setupSteps';
import { MANAGED_WALLET_TYPE, readStoredWallets } from '../setup/storedWallets';
import { signTypedDataPayload } from '../signTypedDataPayload';
import { generateOrderKey, getOrderStore, type InFlightOrder } from '../tradingStore';
import {
  getDisplayErrorMessage,
  getErrorCode,
  isExpectedOrderFailure,
  isMakerAddressBlockedForDepositFlow,
  isPlatformCredsMissing,
} from './errorReading';
import { promptLegacyWithdraw } from './legacyWithdraw';
import {
  BuyBalanceError,
  OrderInProgressError,
  OrderNotWantedError,
  OrderSubmissionUnknownError,
  PolymarketSafeMigrationRequiredError,
  reword,
} from './orderErrors';
import { toOrderBody } from './orderPreview';
import { reviewRequest } from './orderReview';
import { whileAwaited } from './placed/followOrders';
import { type OrderRun, submitOrder, withOutcomeIndex } from './submission';
import { getOrderOutcome, type UnifiedOrderResult } from './unifiedOrder';

interface ManagedOrderOptions {
  /** The person's own EVM wallet, which signs. */
  walletAddress: string | null | undefined;
  /**
   * Called when the person presses the action of the old Safe's prompt, shortly before the
   * withdraw flow opens.
   */
  onBeforeOpenLegacyWithdraw?: () => void;
}

/**
 * What the steps after the claim share. The wallet is passed beside it, as only Polymarket has one
 * here.
 */
interface ManagedOrder extends OrderRun, Pick<ManagedOrderOptions, 'onBeforeOpenLegacyWithdraw'> {
  service: PredictionPlatformService;
  account: EvmAccount;
  /** Starts anew the time in which the same order is refused. */
  stampInFlight(): void;
}

/** Places an order from the account that the app manages. The same order is refused while it is under way. */
export async function placeManagedOrder(
  run: OrderRun,
  { walletAddress, onBeforeOpenLegacyWithdraw }: ManagedOrderOptions,
): Promise<UnifiedOrderResult> {
  const service = getPlatformService(run.sdk, run.platform);
  if (!service) throw new Error('SDK not initialized');
  if (!walletAddress) throw new Error('Trading not enabled');
  // Claimed before the first await, so two quick presses cannot both get through. It also stands
  // outside the try: the refusal of a twin must not release the claim of the order that is under
  // way.
  const inFlight = claimInFlight(run);
  try {
    const account = await run.after(
      secureCoreService.getEvmAccountForSigning({ reason: 'transaction' }, walletAddress),
    );
    const named = await withOutcomeIndex(run);
    const order = { ...named, service, account, stampInFlight: inFlight.stamp, onBeforeOpenLegacyWithdraw };
    // On other platforms the wallet stays undefined, which also rules out the repairs and the old
    // Safe's check that depend on a deposit wallet.
    const result = await (run.platform === 'polymarket'
      ? trade(order, await readyWallet(order))
      : trade(order));
    inFlight.release();
    refreshBalances(run);
    // An order that was accepted but not filled does not lead to the review prompt. The prompt is
    // not awaited, so it cannot delay the result.
    const isFilled = getOrderOutcome(result, run.request.strategy) === 'filled';
    if (isFilled && run.owner.isCurrent()) void maybeRequestReview();
    return result;
  } catch (error) {
    if (error instanceof OrderSubmissionUnknownError) {
      // The order may exist, so its twin stays refused.
      refreshBalances(run);
      throw error;
    }
    inFlight.release();
    throw explain(run, error);
  }
}

/**
 * Two orders count as the same when platform, market, side, size and price give the same key. The
 * check and the first stamp run without an await between them, so no other call can slip in.
 */
function claimInFlight({ platform, request: { marketId, side, size, price } }: OrderRun) {
  const store = getOrderStore(platform);
  const key = generateOrderKey(platform, marketId, side, size, price);
  if (store.getState().isOrderInFlight(key)) {
    throw new OrderInProgressError();
  }
  let entry: InFlightOrder;
  // Each stamp stores a fresh entry with the present time and remembers it. `release` compares by
  // identity, so it removes the entry only if it is the one that this claim stored last.
  function stamp(): void {
    entry = { key, startedAt: Date.now(), marketId, side };
    store.getState().addInFlightOrder(entry);
  }
  function release(): void {
    // After a lapse or a sign-out, the key may be another order's.
    if (store.getState().inFlightOrders.get(key) === entry) store.getState().removeInFlightOrder(key);
  }
  stamp();
  return { stamp, release };
}

/** The deposit wallet, made now if need be, with the cash for a buy in it. */
async function readyWallet(order: ManagedOrder): Promise<string> {
  const { depositWallet, legacySafe } = readStoredWallets(useAuthStore.getState().user);
  const wallet = depositWallet ?? (await order.after(ensurePolymarketDepositWallet(order.account)));
  // Side 0 is a buy. A sale needs no cash, so the wallet is ready at once.
  if (order.request.side !== 0) return wallet;
  try {
    await order.after(ensurePolymarketBuyBalance(wallet, order.request));
    return wallet;
  } catch (error) {
    // The old Safe matters only when the cash is really short. If cash lies there, the migration
    // error replaces this one; otherwise the balance error goes on to the caller.
    if (error instanceof BuyBalanceError && error.isShort)
      await assertOldSafeEmpty(order, legacySafe, wallet);
    throw error;
  }
}

/**
 * Returns quietly when there is no old Safe, when it holds no cash, or when it cannot be read, so
 * that the caller goes on to throw its own error. Only cash that was really found leads to the
 * prompt and the migration error.
 */
async function assertOldSafeEmpty(
  order: ManagedOrder,
  safe: string | undefined,
  wallet: string,
): Promise<void> {
  if (!safe) return;
  const left = await order.after(readOldSafe(safe).catch(() => undefined));
  // Shares that lie there pay for nothing.
  if (!left?.cash) return;
  promptLegacyWithdraw(safe, wallet, order.onBeforeOpenLegacyWithdraw);
  throw new PolymarketSafeMigrationRequiredError('Old Polymarket Safe funds are still there.');
}

/**
 * Prepares the order and then signs and submits it. A refusal of the maker address is not tried
 * again here: either cash in the old Safe turns it into the migration error, or it is thrown as it
 * came, once the deposit wallet has been ensured.
 */
async function trade(order: ManagedOrder, wallet?: string): Promise<UnifiedOrderResult> {
  const { request, service } = order;
  const { conditionId, outcomeTokenId, slippageBps, includePreview } = request;
  const body = { ...toOrderBody(request), conditionId, outcomeTokenId, slippageBps, includePreview };
  try {
    const prepared = await order.after(withSetupRepaired(order, wallet, () => service.prepareOrder(body)));
    return await signAndSubmitPreparedOrder(order, wallet, prepared);
  } catch (error) {
    if (!wallet || !isMakerAddressBlockedForDepositFlow(error)) throw error;
    // The backend still traded from the old Safe. The next try finds the deposit wallet in its place.
    const { legacySafe } = readStoredWallets(useAuthStore.getState().user);
    order.guard();
    await assertOldSafeEmpty(
      order,
      legacySafe,
      await order.after(ensurePolymarketDepositWallet(order.account)),
    );
    throw error;
  }
}

/**
 * Takes a step again after the backend has refused it for a missing part of the setup that the app can add at once. Each
 * part is added once.
 */
async function withSetupRepaired<Result>(
  order: ManagedOrder,
  wallet: string | undefined,
  step: (isRepeated: boolean) => Promise<Result>,
  repaired: readonly (string | undefined)[] = [],
): Promise<Result> {
  try {
    // The step learns whether it is a repeat, which the submission needs for choosing its key.
    return await step(repaired.length > 0);
  } catch (error) {
    // Each code gets one repair. After APPROVALS_REQUIRED the approvals are sent and the step runs
    // again; a SETUP_REQUIRED that follows is still repaired, but a second APPROVALS_REQUIRED is
    // thrown. A refusal without a code is remembered as undefined, so it too is repaired only
    // once.
    const code = getErrorCode(error);
    const repair = repaired.includes(code) ? undefined : findRepair(order, wallet, error);
    if (!repair) throw error;
    order.guard();
    // If the repair itself fails, its error goes to the caller in place of the refusal.
    await order.after(repair());
    return withSetupRepaired(order, wallet, step, [...repaired, code]);
  }
}

/**
 * Gives back a function, not a running promise, so that the caller can run its guard before the
 * repair begins. Undefined means that nothing here can mend the refusal.
 */
function findRepair(
  { service, account, platform }: ManagedOrder,
  wallet: string | undefined,
  error: unknown,
) {
  const code = getErrorCode(error);
  // A self-exclusion may also come with status 403, which alone would pass for missing
  // credentials. Authenticating again would not lift it, so it is ruled out first.
  if (code !== 'SELF_EXCLUDED' && isPlatformCredsMissing(error)) {
    const walletType = wallet ? MANAGED_WALLET_TYPE : undefined;
    return (): Promise<unknown> => runPlatformAuth(service, account, platform, wallet, walletType);
  }
  // The remaining repairs work on the deposit wallet and mean nothing without one.
  if (!wallet) return undefined;
  if (code === 'APPROVALS_REQUIRED') return () => executePolymarketDepositApprovals(account, wallet);
  return code === 'SETUP_REQUIRED' ? () => ensurePolymarketDepositWallet(account) : undefined;
}

/**
 * Signs the prepared order once and submits it, if need be again after a repair, with the same
 * body and signature. An order type named by the backend's preparation wins over the requested
 * one.
 */
async function signAndSubmitPreparedOrder(
  order: ManagedOrder,
  wallet: string | undefined,
  { typedData, orderData, hash, pricePerShareWei = '', orderType }: PreparedOrder,
): Promise<UnifiedOrderResult> {
  const { request, service, account } = order;
  const { proxy, legacySafe } = readStoredWallets(useAuthStore.getState().user);
  // Besides the trading wallet, the review is given the stored proxy, the old Safe and the signing
  // address, as the person's own addresses.
  const review = reviewRequest<TypedDataToSign>(request, [wallet, proxy, legacySafe, account.address]);
  const body = {
    orderData,
    signature: await order.after(signTypedDataPayload(account, typedData, review)),
    strategy: request.strategy,
    hash,
    pricePerShareWei,
    slippageBps: request.slippageBps,
    orderType: orderType ?? request.orderType,
    socialAttribution: request.socialAttribution,
  };
  // Without a key from the caller the hash serves as one, so the same prepared order keeps the
  // same key.
  const submission = { orderId: hash, idempotencyKey: request.idempotencyKey || hash };
  // The caller gets a copy, so it cannot alter what is submitted below. It is waited for before
  // the order is sent.
  await order.after(request.onSubmissionStarted?.({ ...submission }));
  const submit = (isRepeated: boolean) => {
    // A backend may answer a key that it knows with its refusal of before.
    const idempotencyKey = isRepeated ? createIdempotencyKey('order') : submission.idempotencyKey;
    // The claim is stamped again at the moment of sending. Preparing, signing and repairs take
    // time, and the period in which a twin is refused should count from here.
    return submitOrder(order, { ...submission, idempotencyKey, accountId: MANAGED_ACCOUNT_ID }, (key) => {
      order.stampInFlight();
      return service.submitOrder(body, key);
    });
  };
  // What is sent again after a refusal is the same signed order, which can't trade twice. Until then it is not missing.
  return whileAwaited(hash, () => withSetupRepaired(order, wallet, submit));
}

/**
 * Does nothing once the person has changed. The portfolio and Hyperliquid are left out of the
 * refresh.
 */
function refreshBalances({ owner }: OrderRun): void {
  if (!owner.isCurrent()) return;
  scheduleWalletBalanceRefresh(queryClient, { includePortfolio: false, includeHyperliquid: false });
}

/** The error that the caller gets, in words for the person. What nobody could expect is reported. */
function explain({ owner, platform, request }: OrderRun, error: unknown): unknown {
  // The order of these checks matters. For a person who has since changed, the error goes back
  // untouched: no session is ended and nothing is reported. The migration error has already
  // brought up its own prompt.
  if (!owner.isCurrent() || error instanceof PolymarketSafeMigrationRequiredError) return error;
  if (error instanceof OrderNotWantedError || error instanceof NotReviewedError) return error;
  // Ends the session and gives one type of error, however the expiry was first expressed, so
  // callers need to recognise only that one.
  if (isMPCAuthExpiredError(error)) {
    expireMPCSession();
    return error instanceof MPCAuthExpiredError ? error : new MPCAuthExpiredError();
  }
  const code = getErrorCode(error);
  if (code === 'SELF_EXCLUDED') return new PredictionSelfExcludedError();
  // The app has sent the approvals and waited for them, but the backend doesn't see them yet.
  if (code === 'APPROVALS_REQUIRED') {
    return reword(
      error,
      translate('tradingSetup.error.confirming', 'Approvals are still confirming. Please try again.'),
    );
  }
  // Failures may arrive as plain records. Those are reworded with the best text found in them,
  // while a real error keeps its own.
  const worded = error instanceof Error ? error : reword(error, getDisplayErrorMessage(error));
  // A failed balance check and refusals such as "no match" or "insufficient liquidity" belong to
  // ordinary trading and are not reported. They are told by the error's text, so a change to those
  // phrases changes what is reported.
  if (!(error instanceof BuyBalanceError) && !isExpectedOrderFailure(collectErrorText(error))) {
    captureHandledError(worded, {
      location: 'prediction.useUnifiedTrading.placeOrder',
      tags: { feature: 'prediction', platform, action: 'place_order' },
      context: { marketId: request.marketId, side: request.side, strategy: request.strategy },
    });
  }
  return worded;
}
