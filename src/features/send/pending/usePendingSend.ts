import { useEffect, useEffectEvent, useState } from 'react';
import { useNuvraSDK } from '@/core/sdk/NuvraSDKProvider';
import { confirmSubmittedTransaction } from '@/features/transfers/relay/confirmTransaction';
import {
  REQUEST_TERMINAL_OUTCOME,
  subscribeToTrackedRequestTerminalEvents,
} from '@/frame/trackers/terminalEvents';
import { whySendNeverPaid } from './chainMemory';
import {
  describeLost,
  describeReturned,
  findPendingSendEnd,
  isCashSend,
  type PendingSendEnd,
} from './findPendingSendEnd';
import {
  buildPendingSendRequestCorrelation,
  getPendingSendOperationClaim,
  PENDING_SEND_OPERATION_KIND,
  type PendingSendOperation,
  putSendAway,
  usePendingSends,
} from './pendingSendStore';
import { reconcilePendingSendOperations } from './reconcile';
import { idOfSend } from './useSendsOnTheirWay';

/** One earlier send, and how it ends. Its record goes with its end; what was known of it stays here. */
export function usePendingSend(id: string) {
  const { sdk } = useNuvraSDK();
  const kept = usePendingSends().find((one) => idOfSend(one) === id);
  const [latest, setLatest] = useState(kept);
  if (kept && kept !== latest) setLatest(kept);
  const record = kept ?? latest;
  const [end, setEnd] = useState<PendingSendEnd>();
  const [isChecking, setChecking] = useState(false);

  const claim = record && getPendingSendOperationClaim(record);
  const correlationKey = claim && buildPendingSendRequestCorrelation(claim);
  useEffect(
    () =>
      subscribeToTrackedRequestTerminalEvents((event) => {
        if (event.correlationKey === correlationKey) setEnd(event as PendingSendEnd);
      }),
    [correlationKey],
  );

  async function check(): Promise<void> {
    if (!sdk) return;
    const { bridge, chainPlatform, gasless } = sdk;
    setChecking(true);
    await reconcilePendingSendOperations({ bridge, chainPlatform, gasless }).catch(() => undefined);
    // Somebody else follows it in this run of the app, and takes its record away without a word to others.
    if (record?.kind === PENDING_SEND_OPERATION_KIND.RELAY) {
      const found = await findPendingSendEnd(record, {
        bridge,
        confirmTransaction: confirmSubmittedTransaction,
        giveUp: async () => false,
        whyNeverPaid: whySendNeverPaid,
        publishBridgeStatus: () => undefined,
      }).catch(() => undefined);
      if (found) setEnd(found);
      // Support has found it.
      const isFound = found && found.outcome !== REQUEST_TERMINAL_OUTCOME.RETRY_BLOCKED;
      if (isFound && record.isLost) await putSendAway(record).catch(() => undefined);
    }
    setChecking(false);
  }
  const look = useEffectEvent(check);
  const isGone = record !== undefined && kept === undefined;
  // biome-ignore lint/correctness/useExhaustiveDependencies: a record that goes has ended
  useEffect(() => void look(), [sdk, isGone]);

  return {
    record,
    end: end ?? (record && readKnownEnd(record)),
    check,
    isChecking,
  };
}

/** What the person has heard already, until somebody can say more. */
function readKnownEnd(record: PendingSendOperation): PendingSendEnd | undefined {
  if (record.hasReturned) return describeReturned(record);
  return (record.isTold || record.isLost) && isCashSend(record) ? describeLost(record) : undefined;
}
