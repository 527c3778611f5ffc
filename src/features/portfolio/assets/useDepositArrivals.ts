import { useEffect, useRef, useState } from 'react';
import { useAuth } from '@/core/auth/AuthProvider';
import type { CashOutStatus } from '@/core/predictions/cashOuts/cashOutRecords';
import { serverNow } from '@/core/serverClock';
import { useIsCashOutUnheard, useOwnAttempt } from '@/features/transfers/cashOut/keptUsdc';
import type { ConvertibleAsset } from '@/features/transfers/convert/convertibleAssets';
import {
  type AssetsUnderWay,
  BALANCES_READ_MS,
  useAssetsUnderWay,
} from '@/features/transfers/relay/useAssetsUnderWay';
import { arrivalDismissKey, detectDepositArrivals, snapshotAssets } from './depositArrivals';
import { readDismissedArrivals, readSeenAssets, saveDismissedArrivals, saveSeenAssets } from './seenAssets';

const SOLD: readonly (CashOutStatus['stage'] | undefined)[] = ['sent', 'settled'];

/** Without anybody, nothing is remembered. */
const recall = (personId: string | undefined) => ({
  personId,
  lastSeen: personId === undefined ? undefined : readSeenAssets(personId),
  dismissed: personId === undefined ? [] : readDismissedArrivals(personId),
});

/**
 * The tokens that landed in the wallet since the last visit, which ends when this screen is opened anew. `isWalletRead`
 * says that the assets are all that the wallet holds.
 */
export function useDepositArrivals(assets: readonly ConvertibleAsset[], isWalletRead: boolean) {
  // What a cash-out has put there is no arrival.
  const isCashOutUnheard = useIsCashOutUnheard();
  const isCashOutSold = useOwnAttempt((attempt) => SOLD.includes(attempt?.record?.stage));
  const underWay = useAssetsUnderWay();
  const isReady = isWalletRead && !isCashOutUnheard && underWay !== undefined;
  const id = useAuth().user?.id;
  const personId = id === undefined ? undefined : String(id);
  const [memory, setMemory] = useState(() => recall(personId));
  if (memory.personId !== personId) setMemory(recall(personId));

  const savedFor = useRef<string>(undefined);
  useEffect(() => {
    if (!isReady || personId === undefined || savedFor.current === personId) return;
    // The balances may be from before it.
    if (serverNow() - underWay.changedAt < BALANCES_READ_MS) return;
    savedFor.current = personId;
    saveSeenAssets(personId, snapshotAssets(assets, underWay));
  }, [assets, underWay, isReady, personId]);

  const { lastSeen, dismissed } = memory;
  const findArrivals = ({ underWay, brought, unsettled }: AssetsUnderWay) =>
    detectDepositArrivals(lastSeen, assets, new Set(dismissed), { underWay, brought, isCashOutSold }).filter(
      ({ asset }) => !unsettled.has(asset.assetKey),
    );
  return {
    arrivals: isReady ? findArrivals(underWay) : [],
    dismiss(asset: ConvertibleAsset): void {
      if (!isReady || personId === undefined) return;
      const keys = [...new Set([...dismissed, arrivalDismissKey(asset)])];
      setMemory({ ...memory, dismissed: keys });
      saveDismissedArrivals(personId, keys);
    },
  };
}
