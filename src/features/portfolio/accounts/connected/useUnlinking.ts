import { getAccessToken } from '@/core/session';
import { noteOwner } from '@/core/session/owner';
import type { LinkedPredictionAccount } from '@/core/trading/linked/linkedAccountRecords';
import { matchesLinkedAccountSigner } from '@/core/trading/linked/linkedAccountStatus';
import { createLinkedPredictionAccountsApi } from '@/core/trading/linked/linkedPredictionAccountsApi';
import { changeLinkedAccounts } from '@/core/trading/linked/loadLinkedAccounts';
import { linkedPredictionAccountSigner } from '@/core/trading/linked/signer/linkedPredictionAccountSigner';
import { confirmRemoval } from '@/platform/alerts';
import { useTranslation } from '@/ui/language';
import { failureText } from '../failures';
import { changeOnce } from '../lostAnswer';
import { createLinkedWalletApi, type WalletLink } from '../walletLinks';
import type { LinkedWallets } from './useLinkedWallets';
import type { SheetTurns } from './useSheetTurns';

interface Unlinking {
  userId: string;
  lists: LinkedWallets;
  sheets: SheetTurns;
  /** False while an import or another unlink is running. */
  begin(): boolean;
  end(): void;
  tell(error: string | null): void;
}

/** Takes accounts and wallets off the profile. Nothing changes on Polymarket. */
export function useUnlinking({ userId, lists, sheets, begin, end, tell }: Unlinking) {
  const { t } = useTranslation();
  const notUnlinked = t('connectedAccounts.notUnlinked', 'The wallet was not unlinked.');
  const unknown = t(
    'connectedAccounts.unlinkUnknown',
    'Nuvra could not confirm whether this was unlinked. Check your connection and try again.',
  );
  /** Only the person who was asked can agree. */
  async function ask(message: string): Promise<boolean> {
    const owner = noteOwner();
    const isAgreed = await confirmRemoval({
      title: t('connectedAccounts.unlink.title', 'Unlink wallet?'),
      message,
      confirm: t('connectedAccounts.unlink.confirm', 'Unlink'),
      cancel: t('common.cancel', 'Cancel'),
    });
    return isAgreed && owner.isCurrent();
  }

  async function unlink(account: LinkedPredictionAccount): Promise<void> {
    if (!begin()) return;
    tell(null);
    const owner = noteOwner();
    const api = createLinkedPredictionAccountsApi(getAccessToken);
    const isThis = ({ accountId }: { accountId: string }) => accountId === account.accountId;
    try {
      await changeOnce<unknown>(
        owner,
        () => api.unlink(account.accountId),
        async () => ((await api.list()).some(isThis) ? undefined : null),
        unknown,
      );
      // The portfolio goes back to the overview when it showed this account.
      const rest = changeLinkedAccounts(userId, (accounts) => accounts.filter((other) => !isThis(other)));
      await sheets.close('manage');
      const { signerAddress } = account;
      const isUsed = rest.some((other) => matchesLinkedAccountSigner(other, signerAddress));
      if (signerAddress && !isUsed) void offerSignerRemoval(signerAddress);
    } catch (error) {
      if (!owner.isCurrent()) return;
      // The message stands on the screen behind the sheet.
      await sheets.close('manage');
      tell(failureText(error, notUnlinked));
    } finally {
      end();
    }
  }

  async function offerSignerRemoval(signerAddress: string): Promise<void> {
    const isWanted = await confirmRemoval({
      title: t('connectedAccounts.removeSigner.title', 'Remove signer from this device?'),
      message: t(
        'connectedAccounts.removeSigner.line',
        'No linked account uses this encrypted signer anymore.',
      ),
      confirm: t('connectedAccounts.removeSigner.confirm', 'Remove'),
      cancel: t('connectedAccounts.removeSigner.keep', 'Keep'),
    });
    if (!isWanted) return;
    await linkedPredictionAccountSigner.remove(userId, signerAddress).catch((error) => {
      const notRemoved = t(
        'connectedAccounts.removeSigner.failed',
        'The signer could not be removed from this device.',
      );
      tell(failureText(error, notRemoved));
    });
  }

  async function unlinkWallet(wallet: WalletLink): Promise<void> {
    const api = createLinkedWalletApi(getAccessToken);
    const owner = noteOwner();
    try {
      await changeOnce<unknown>(
        owner,
        () => api.unlink(wallet.accountId),
        async () =>
          (await api.list()).some(({ accountId }) => accountId === wallet.accountId) ? undefined : null,
        unknown,
      );
      lists.dropWallet(wallet);
    } catch (error) {
      if (!owner.isCurrent()) return;
      await sheets.close('switcher');
      tell(failureText(error, notUnlinked));
    }
  }

  return {
    async askToUnlink(account: LinkedPredictionAccount): Promise<void> {
      const line = t(
        'connectedAccounts.unlink.account',
        'This only removes it from Nuvra. Nothing changes on Polymarket.',
      );
      if (await ask(line)) await unlink(account);
    },
    async askToUnlinkWallet(wallet: WalletLink): Promise<void> {
      const line = t(
        'connectedAccounts.unlink.wallet',
        'Funds, local keys, and recovered profile history remain intact.',
      );
      if (await ask(line)) await unlinkWallet(wallet);
    },
  };
}
