import type { ComboRfqRequest } from '@/core/predictions/trading/combos';
import type { WorkOwner } from '@/core/session/owner';
import { t } from '@/ui/language';
import { isComboPlatformCredsMissing } from '../draft/comboErrors';
import type { ComboAccount } from './comboAccount';
import type { ComboExecution } from './comboExecution';
import { createComboKey, createComboRfq } from './comboRfq';
import type { ComboSigner } from './comboSigner';

type Terms = Pick<ComboRfqRequest, 'legPositionIds' | 'direction' | 'side' | 'requestedSize'>;

interface Requester {
  account: ComboAccount;
  signer: ComboSigner;
  /** Told when the account has to be authorised again, and when that is done. */
  onReauthorizing?(isDone: boolean): void;
  /** Given the signer that was resolved anew. */
  onSigner?(signer: ComboSigner): void;
}

/** Asks for a binding quote. Credentials that the backend has lost are renewed once, and the request repeated. */
export async function requestComboQuote(
  { account, signer, onReauthorizing, onSigner }: Requester,
  terms: Terms,
  owner: WorkOwner,
): Promise<ComboExecution> {
  const { linkedAccountId, signerAddress, makerAddress, signatureType } = account;
  const send = () => {
    // A repeated request is a new one, in its header and in its body.
    const idempotencyKey = createComboKey();
    const request = { ...terms, idempotencyKey, signerAddress, makerAddress, signatureType };
    return owner.settle(createComboRfq(request, idempotencyKey, linkedAccountId));
  };
  try {
    return await send();
  } catch (error) {
    owner.assertCurrent();
    if (!isComboPlatformCredsMissing(error)) throw error;
  }
  onReauthorizing?.(false);
  const { ensurePolymarketComboAuth, resolveComboSigner } = await import('./comboSigner');
  if (signer.kind === 'managed') {
    const { walletType } = account;
    await owner.settle(
      ensurePolymarketComboAuth({ account: signer.account, proxyAddress: makerAddress, walletType }),
    );
  } else {
    const renewed = await owner.settle(resolveComboSigner(account));
    if (renewed.kind !== 'linked' || renewed.accountId !== signer.accountId) {
      throw new Error(t('combo.signer.changedShort', 'The selected linked wallet changed.'));
    }
    onSigner?.(renewed);
  }
  onReauthorizing?.(true);
  return send();
}
