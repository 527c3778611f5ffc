import { captureHandledError } from '@/core/analytics';
import { getPredictionsClient } from '@/core/predictions/predictionsClient';
import type { PredictionPurchaseStatus } from '@/core/predictions/purchases/purchaseRecords';
import { isRecord } from '@/core/records';
import { serverNow } from '@/core/serverClock';
import { noteOwner } from '@/core/session/owner';
import { translate } from '@/core/translate';
import { getPredictionExecutionErrorCode } from '../../notices/executionErrors';
import { showPredictionToast } from '../../notices/predictionToasts';
import { isSignedInAs } from '../buyer';
import { purchaseIsBlocking } from '../purchaseAttempt';
import { isAccountBlocked, usePurchaseStore } from '../purchaseStore';
import { observePurchaseUpdates } from './purchaseUpdates';

/**
 * The status of the purchase that the account waits for, or else of whichever one the backend runs. An attempt that
 * the backend has never seen, and can no longer accept, is dropped.
 */
export async function readAccountPurchase(
  account: string,
  signal?: AbortSignal,
): Promise<PredictionPurchaseStatus | undefined> {
  const person = noteOwner();
  const client = getPredictionsClient();
  const attempt = usePurchaseStore.getState().attempts[account];
  const readActive = () => person.settle(client.getActivePredictionPurchase({ signal }));
  if (!attempt || !purchaseIsBlocking(attempt)) return readActive();

  const { purchaseId, executionExpiresAt } = attempt;
  // Noted before asking: a purchase that was not there in its last second may have arrived since.
  const hasLapsed = Date.parse(executionExpiresAt) <= serverNow();
  try {
    return await person.settle(client.getPredictionPurchase(purchaseId, { signal }));
  } catch (error) {
    if (!isRecord(error) || error.status !== 404) throw error;
  }
  const active = await readActive();
  if (active?.purchaseId === purchaseId) return active;
  if (!hasLapsed) return undefined;
  usePurchaseStore.getState().clear(account, purchaseId);
  if (!attempt.notified) {
    showPredictionToast({
      type: 'info',
      message: translate('purchase.notReceived', 'Purchase not received'),
      description: translate('purchase.notReceivedDetail', 'Check your positions before buying again.'),
    });
  }
  return active;
}

/**
 * While a purchase of the account runs, also one from another device, the backend refuses any other. This is how the
 * store learns of it, whose followers then tell the person where it stands.
 */
export async function learnFromRefusal(account: string, error: unknown): Promise<void> {
  // By the time of the refusal somebody else may be signed in, whose purchase it would read.
  if (getPredictionExecutionErrorCode(error) !== 'PURCHASE_ACTIVE' || !isSignedInAs(account)) return;
  const status = await readAccountPurchase(account).catch(() => undefined);
  if (status) usePurchaseStore.getState().observe(account, status);
}

const POLL_MS = 1500;
/** While the socket signals changes, polling only makes up for a lost signal. */
const LIVE_POLL_MS = 10_000;

/** Keeps the store's purchase of the account up to date, until the returned function is called. */
export function followPurchases(account: string): () => void {
  const stopped = new AbortController();
  const { signal } = stopped;
  let isLive = false;
  let isReading = false;
  let isDueAgain = false;
  let timer: ReturnType<typeof setTimeout> | undefined;

  /** While this device signs or sends a purchase, that run reads the status itself. */
  const isExecuting = () => usePurchaseStore.getState().phases[account] !== undefined;
  const isWaiting = () => isAccountBlocked(account) && !isExecuting();

  function pollLater(): void {
    clearTimeout(timer);
    if (!signal.aborted && isWaiting()) timer = setTimeout(read, isLive ? LIVE_POLL_MS : POLL_MS);
  }

  async function read(): Promise<void> {
    if (signal.aborted || isExecuting()) return;
    isDueAgain = isReading;
    if (isReading) return;
    isReading = true;
    try {
      const status = await readAccountPurchase(account, signal);
      if (status && !signal.aborted) usePurchaseStore.getState().observe(account, status);
    } catch (error) {
      if (!signal.aborted) {
        captureHandledError(error, { location: 'purchases.recovery', level: 'warning', deduplicate: true });
      }
    }
    isReading = false;
    if (isDueAgain) void read();
    else pollLater();
  }

  let wasWaiting = isWaiting();
  const stopWatchingStore = usePurchaseStore.subscribe(() => {
    const hasBegun = !wasWaiting && isWaiting();
    wasWaiting = isWaiting();
    if (hasBegun) void read();
  });
  const stopWatchingSocket = observePurchaseUpdates(read, (isNowLive) => {
    if (isLive === isNowLive) return;
    isLive = isNowLive;
    pollLater();
  });
  void read();

  return () => {
    stopped.abort();
    clearTimeout(timer);
    stopWatchingStore();
    stopWatchingSocket();
  };
}
