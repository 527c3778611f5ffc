/*
 * Places an order from a linked account: the key on this device is looked for, the account is made
 * ready, the backend prepares the order, and the answer is checked, signed here and submitted.
 * Both checks on the prepared order stand before the signature, so nothing is signed for another
 * account or after the quote has lapsed. The order's hash identifies it from then on. A submission
 * whose result is unknown is not treated as a failure: the person is told that it is being
 * checked, and the error still goes to the caller.
 */
import { queryClient } from '@/core/query';
import { serverNow } from '@/core/serverClock';
import { getAccessToken } from '@/core/session';
import { toasts } from '@/core/toasts';
import { translate } from '@/core/translate';
import { createIdempotencyKey } from '../idempotency';
import { knowAccount } from '../linked/knownAccounts';
import { ensureLinkedPredictionAccountsReady } from '../linked/linkedAccountReadiness';
import type { LinkedOrderPreparation, LinkedPredictionAccount } from '../linked/linkedAccountRecords';
import { openLinkedPredictionAccountRecovery } from '../linked/linkedAccountRecovery';
import { matchesLinkedAccountSigner } from '../linked/linkedAccountStatus';
import { useLinkedPredictionAccountStore } from '../linked/linkedAccountStore';
import { createLinkedPredictionAccountsApi } from '../linked/linkedPredictionAccountsApi';
import { refreshLinkedAccounts } from '../linked/loadLinkedAccounts';
import {
  linkedPredictionAccountSigner,
  markSignerUnavailable,
} from '../linked/signer/linkedPredictionAccountSigner';
import { OrderSubmissionUnknownError, TradingSetupRequiredError } from './orderErrors';
import { reviewRequest } from './orderReview';
import { whileAwaited } from './placed/followOrders';
import { type OrderRun, submitOrder, withOutcomeIndex } from './submission';
import type { UnifiedOrderResult } from './unifiedOrder';

/** Places an order from a linked account, signed by its key on this device. */
export async function placeLinkedOrder(
  given: OrderRun,
  account: LinkedPredictionAccount,
): Promise<UnifiedOrderResult> {
  const run = await withOutcomeIndex(given);
  const { request, after } = run;
  const { accountId, signerAddress } = account;
  if (!run.sdk || !run.user) {
    throw new Error(translate('trade.order.signInAgain', 'Sign in again to trade with this wallet.'));
  }
  if (!signerAddress) {
    throw new Error(translate('trade.order.reimportFirst', 'Re-import this account before placing orders.'));
  }
  const userId = String(run.user.id);

  // Asked before the backend prepares anything, because without the key no signature could follow.
  if (!(await after(linkedPredictionAccountSigner.isAvailable(userId, signerAddress)))) {
    markSignerUnavailable(userId, signerAddress);
    const keyMissing = translate(
      'trade.order.keyMissing',
      'Re-import this wallet on this device to enable trading.',
    );
    // Callers say nothing about this error: the person must hear it here if no screen opens.
    if (!openLinkedPredictionAccountRecovery(accountId)) toasts.info(keyMissing);
    throw new TradingSetupRequiredError(new Error(keyMissing));
  }

  const api = createLinkedPredictionAccountsApi(getAccessToken);
  // The stored accounts that share this signer are made ready together, while `wantedId` names the
  // one that the order needs. If the store holds none of them, the given account goes alone.
  const ofSigner = useLinkedPredictionAccountStore
    .getState()
    .accounts.filter((one) => matchesLinkedAccountSigner(one, signerAddress));
  await after(
    ensureLinkedPredictionAccountsReady({
      userId,
      api,
      accounts: ofSigner.length > 0 ? ofSigner : [account],
      wantedId: accountId,
    }),
  );
  // The order does not depend on the list; without it, the next one only authenticates again.
  if (account.providerAuthentication !== 'ready')
    await after(refreshLinkedAccounts(userId, api).catch(() => undefined));

  const prepared = await after(api.prepareOrder(accountId, request));
  // This must come before the signature, which would otherwise be given for whatever account the
  // backend named.
  assertSameAccount(prepared.account, account);
  // The expiry is held against the server's time, not the device's. A quote that expires at this
  // very moment already counts as expired.
  if (Date.parse(prepared.expiresAt) <= serverNow()) {
    // Callers recognise it by the cause, whatever the person's language.
    const cause = 'refresh_execution_preview';
    throw new Error(
      translate('trade.order.quoteExpired', 'The order quote expired. Review the order again.'),
      {
        cause,
      },
    );
  }
  const { typedData, preparationId, orderHash: hash } = prepared;
  const { wallet } = await after(knowAccount(userId, account));
  // The review, built from the request and the account's wallet, goes to the signer together with
  // the typed data.
  const signature = await after(
    linkedPredictionAccountSigner.signTypedData({
      userId,
      signerAddress,
      typedData,
      reason: 'order_signature',
      review: reviewRequest(request, [wallet]),
    }),
  );

  // A key from the caller is kept, so that its repeat of the same order carries the same key. Only
  // without one is a new key made.
  const idempotencyKey = request.idempotencyKey || createIdempotencyKey('linked-prediction-order');
  // The caller learns the hash and the key, and is waited for, before anything is sent. It can
  // thus keep track of the order even if the answer never comes.
  await after(request.onSubmissionStarted?.({ orderId: hash, idempotencyKey }));
  try {
    const expiresAt = Date.parse(prepared.expiresAt);
    const submission = { orderId: hash, idempotencyKey, accountId, expiresAt };
    // The callback sends the key that `submitOrder` hands it, not the one from the outer scope.
    const { orderId, orderHash, status, fillReceipt } = await whileAwaited(hash, () =>
      submitOrder(run, submission, (key) => api.submitOrder(accountId, preparationId, signature, key)),
    );
    // If the person has changed in the meantime, the cached data is no longer this order's to
    // refresh.
    if (run.owner.isCurrent()) refreshAfterOrder(accountId);
    return { orderId, orderHash, status, ...(fillReceipt && { fillReceipt }) };
  } catch (error) {
    // Only here may the order exist although the call failed, so the lists are refreshed as after
    // a success. Any other error goes out without a notice or a refresh from here.
    if (error instanceof OrderSubmissionUnknownError && run.owner.isCurrent()) {
      toasts.info(
        translate('trade.order.checking', 'Order submitted. We are checking Polymarket for the result.'),
        { isInterim: true },
      );
      refreshAfterOrder(accountId);
    }
    throw error;
  }
}

function assertSameAccount(named: LinkedOrderPreparation['account'], account: LinkedPredictionAccount): void {
  // All four must agree. Addresses may differ in the case of their letters, and a signature type
  // of 1 equals "1". A missing signer is compared as an empty text.
  const isSame =
    named.accountId === account.accountId &&
    matchesLinkedAccountSigner(account, named.signerAddress ?? '') &&
    named.funderAddress.toLowerCase() === account.funderAddress.toLowerCase() &&
    // Either may write it as a number or as a text.
    String(named.signatureType) === String(account.signatureType);
  if (!isSame) {
    throw new Error(
      translate('trade.order.otherWallet', 'The prepared order does not match the selected wallet.'),
    );
  }
}

/**
 * The keys are prefixes: ['unified-event'] marks the queries of all events as stale, while the
 * balance key reaches this account's alone. Nothing is awaited, so the order's result is not held
 * up by the refetches.
 */
function refreshAfterOrder(accountId: string): void {
  for (const queryKey of [
    ['prediction-positions', 'polymarket'],
    ['polymarket-orders'],
    ['unified-event'],
    ['linked-prediction-account-balance', accountId],
  ] as const) {
    void queryClient.invalidateQueries({ queryKey });
  }
}
