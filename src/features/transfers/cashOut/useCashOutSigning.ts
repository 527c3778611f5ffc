import { useEffect, useEffectEvent, useRef, useState } from 'react';
import type { CashOutStatus, CreateCashOutRequest } from '@/core/predictions/cashOuts/cashOutRecords';
import { t } from '@/ui/language';
import { useCashOutAttemptStore } from './attemptStore';
import { type CashOutPayer, type CashOutResult, continueCashOut, startCashOut } from './runCashOut';
import type { CashOutActivity } from './useCashOutActivity';

interface Signing {
  payer: CashOutPayer;
  record: CashOutStatus | undefined;
  activity: CashOutActivity;
  /** The USDC is there, and the bank can be chosen. */
  onReady: (record: CashOutStatus) => Promise<void>;
}

/**
 * Starts a cash-out and signs for it. Cash from two places needs two signatures, some time apart: whoever has just
 * confirmed is not asked again, anybody else presses a button.
 */
export function useCashOutSigning({ payer, record, activity: { activity, act, fail }, onReady }: Signing) {
  const [confirmedId, setConfirmedId] = useState<string>();
  /** For which a signature was given or has failed: only the person tries that again. */
  const triedRevision = useRef<number>(undefined);
  const [ask, setAsk] = useState<{ amount: bigint; revision: number | undefined }>();

  const sign = (run: () => Promise<CashOutResult>) =>
    act('signing', t('cashOut.error.notStarted', 'Cash out could not be started.'), async () => {
      const { record: reached, asked, error } = await run();
      const latest = useCashOutAttemptStore.getState().attempts[payer.account]?.record?.revision;
      if (error || asked) triedRevision.current = latest;
      setAsk(asked ? { amount: asked, revision: latest } : undefined);
      if (error) fail(error);
      else if (reached?.stage === 'choose_payout') await onReady(reached);
    });

  const asksToSign = record?.nextAction === 'SIGN_CONSOLIDATION' || record?.nextAction === 'SIGN_TRANSFER';
  const revision = record?.revision;
  const asked = ask?.revision === revision ? ask?.amount : undefined;

  async function goOn(isPressed: boolean): Promise<void> {
    if (!record) return;
    if (isPressed) setConfirmedId(record.cashOutId);
    triedRevision.current = record.revision;
    await sign(() => continueCashOut(payer, record.cashOutId, isPressed ? { record, asked } : undefined));
  }

  const isIdle = activity === undefined;
  const signNext = useEffectEvent(() => {
    if (record?.cashOutId === confirmedId && revision !== triedRevision.current) void goOn(false);
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: each revision may ask for another signature
  useEffect(() => {
    if (asksToSign && isIdle) signNext();
  }, [asksToSign, isIdle, revision]);

  return {
    asksToSign,
    /** What the next press confirms, where that was not confirmed before. In base units. */
    asked: asksToSign ? asked : undefined,
    continueSigning: () => goOn(true),
    start: (request: CreateCashOutRequest): Promise<void> =>
      sign(() => {
        setConfirmedId(request.cashOutId);
        triedRevision.current = undefined;
        return startCashOut(payer, request);
      }),
  };
}
