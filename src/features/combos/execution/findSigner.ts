import type { WorkOwner } from '@/core/session/owner';
import type { ComboAccount } from './comboAccount';
import type { ComboSigner } from './comboSigner';
import { useComboPlacementStore } from './placementStore';

/** The account's signer: the one that the attempt has found already, else the wallet is asked for it. */
export async function findSigner(account: ComboAccount, owner: WorkOwner): Promise<ComboSigner> {
  const { resolveComboSigner, isSignerOf } = await import('./comboSigner');
  owner.assertCurrent();
  const known = useComboPlacementStore.getState().signer;
  if (known && isSignerOf(known, account)) return known;
  const signer = await owner.settle(resolveComboSigner(account));
  useComboPlacementStore.setState({ signer });
  return signer;
}
