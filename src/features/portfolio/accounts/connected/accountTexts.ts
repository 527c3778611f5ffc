import {
  getLinkedAccountDisplayLabel,
  getLinkedAccountStatus,
  type LinkedAccountStatus,
} from '@/core/trading/linked/linkedAccountStatus';
import { type LinkedAccountState, MANAGED_ACCOUNT_ID } from '@/core/trading/linked/linkedAccountStore';
import type { Translate } from '@/core/translate';

export const shortAccountAddress = (address: string): string => `${address.slice(0, 7)}…${address.slice(-5)}`;

export interface AccountContext {
  kind: 'overview' | 'managed' | 'linked';
  name: string;
  caption: string;
}

type Selection = Pick<
  LinkedAccountState,
  'accounts' | 'signerAvailability' | 'portfolioSelection' | 'tradingAccount'
>;

export const overviewName = (t: Translate) => t('connectedAccounts.overview', 'Overview');
export const managedName = (t: Translate) => t('accounts.managed', 'Nuvra account');

/** What the portfolio shows, and whether new trades spend that account's cash. */
export function getAccountContext(selection: Selection, t: Translate): AccountContext {
  const { accounts, portfolioSelection, tradingAccount } = selection;
  const account = accounts.find(({ accountId }) => accountId === portfolioSelection);
  if (!account && portfolioSelection !== MANAGED_ACCOUNT_ID) {
    const caption = t('connectedAccounts.portfolio', 'Prediction portfolio');
    return { kind: 'overview', name: overviewName(t), caption };
  }
  const trades = account
    ? tradingAccount?.accountId === account.accountId && canSignFor(account.accountId, selection)
    : !tradingAccount;
  return {
    kind: account ? 'linked' : 'managed',
    name: account ? getLinkedAccountDisplayLabel(account, accounts, t) : managedName(t),
    caption: trades
      ? t('connectedAccounts.trading', 'Trading account')
      : t('connectedAccounts.viewing', 'Viewing account'),
  };
}

const canSignFor = (accountId: string, { signerAvailability }: Pick<Selection, 'signerAvailability'>) =>
  signerAvailability[accountId] === true;

export const statusOf = (
  account: Selection['accounts'][number],
  signerAvailability: Selection['signerAvailability'],
  t: Translate,
): LinkedAccountStatus => getLinkedAccountStatus(account, signerAvailability[account.accountId] === true, t);

/** The kind of the wallet that holds the account's cash; unknown kinds go without. */
export function walletTypeText(walletType: string, t: Translate): string | undefined {
  switch (walletType) {
    case 'magic_proxy':
      return t('connectedAccounts.type.proxy', 'Polymarket proxy');
    case 'safe':
      return t('connectedAccounts.type.safe', 'Polymarket Safe');
    case 'deposit_wallet':
      return t('connectedAccounts.type.deposit', 'Polymarket deposit wallet');
    default:
      return undefined;
  }
}
