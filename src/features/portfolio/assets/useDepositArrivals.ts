import { useEffect, useRef, useState } from 'react';
import { useAuth } from '@/core/auth/AuthProvider';
import { useIsCashOutUnheard } from '@/features/transfers/cashOut/keptUsdc';
import type { ConvertibleAsset } from '@/features/transfers/convert/convertibleAssets';
import { type AssetsUnderWay, useAssetsUnderWay } from '@/features/transfers/relay/useAssetsUnderWay';
import { arrivalDismissKey, detectDepositArrivals, snapshotAssets } from './depositArrivals';
import { readDismissedArrivals, readSeenAssets, saveDismissedArrivals, saveSeenAssets } from './seenAssets';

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
  const underWay = useAssetsUnderWay();
  const isReady = isWalletRead && !isCashOutUnheard && underWay !== undefined;
  const id = useAuth().user?.id;
  const personId = id === undefined ? undefined : String(id);
  const [memory, setMemory] = useState(() => recall(personId));
  if (memory.personId !== personId) setMemory(recall(personId));

  const savedFor = useRef<string>(undefined);
  useEffect(() => {
    if (!isReady || personId === undefined || savedFor.current === personId) return;
    savedFor.current = personId;
    saveSeenAssets(personId, snapshotAssets(assets, underWay.balance));
  }, [assets, underWay, isReady, personId]);

  const { lastSeen, dismissed } = memory;
  const findArrivals = ({ balance, arriving }: AssetsUnderWay) =>
    detectDepositArrivals(lastSeen, assets, new Set(dismissed), balance).filter(
      ({ asset }) => !arriving.has(asset.assetKey),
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
