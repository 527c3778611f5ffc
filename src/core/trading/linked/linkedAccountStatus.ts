import { inEnglish, type Translate } from '@/core/translate';
import { sameEvmAddress } from '@/core/wallet/signing/sameEvmAddress';
import type { LinkedPredictionAccount } from './linkedAccountRecords';

/** What screens call a linked account, and what it can do. `available`: this device holds its key. */

type LinkedAccountCapability = 'local_signer' | 'reimport_required';

export interface LinkedAccountStatus {
  capability: LinkedAccountCapability;
  label: string;
  tone: 'ready' | 'attention';
  canSend: boolean;
  canReceive: boolean;
}

type Named = Pick<LinkedPredictionAccount, 'accountId'>;

export function getLinkedAccountDisplayLabel(
  account: Named,
  accounts: readonly Named[],
  t: Translate = inEnglish,
): string {
  const place = accounts.findIndex(({ accountId }) => accountId === account.accountId) + 1;
  return place > 0
    ? t('accounts.linkedNumbered', 'Polymarket account {{place}}', { place: String(place) })
    : t('accounts.linked', 'Polymarket account');
}

export const getLinkedAccountCapability = (_account: Named, available: boolean): LinkedAccountCapability =>
  available ? 'local_signer' : 'reimport_required';

export function getLinkedAccountStatus(
  account: LinkedPredictionAccount,
  available: boolean,
  t: Translate = inEnglish,
): LinkedAccountStatus {
  const can = {
    capability: getLinkedAccountCapability(account, available),
    canSend: available,
    canReceive: true,
  };
  if (!available) {
    return { ...can, tone: 'attention', label: t('accounts.status.reimport', 'Re-import to trade') };
  }
  return account.providerAuthentication === 'ready'
    ? { ...can, tone: 'ready', label: t('accounts.status.ready', 'Ready to trade') }
    : { ...can, tone: 'attention', label: t('accounts.status.connecting', 'Connecting account') };
}

export const getLinkedAccountSelectionIntent = (_account: Named, available: boolean) =>
  available ? 'trade' : 'view_and_reimport';

export const matchesLinkedAccountSigner = (
  account: Pick<LinkedPredictionAccount, 'signerAddress'>,
  address: string | null | undefined,
): boolean => sameEvmAddress(account.signerAddress, address);
