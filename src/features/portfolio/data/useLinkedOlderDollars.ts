import { useQueries } from '@tanstack/react-query';
import { POLYMARKET_WEB_URL } from '@/core/chains/venue/polymarket';
import type { MoneyOnItsWay } from '@/core/moneyOnItsWay';
import { getLinkedAccountDisplayLabel } from '@/core/trading/linked/linkedAccountStatus';
import { useLinkedAccounts } from '@/core/trading/linked/linkedAccountStore';
import { linkedBalanceQuery } from '@/core/trading/linked/useLinkedPredictionAccountBalance';
import { formatUsdce, parseLegacyUsdceRaw } from '@/features/transfers/usdce/legacyUsdce';
import { useIsScreenShown } from '@/frame/useIsScreenShown';
import { openLink } from '@/platform/links';
import { useTranslation } from '@/ui/language';

/** The venue's older dollars in linked accounts, which only the venue's own website makes cash again. */
export function useLinkedOlderDollars(): MoneyOnItsWay[] {
  const { t } = useTranslation();
  const isShown = useIsScreenShown();
  const { accounts } = useLinkedAccounts();
  const balances = useQueries({ queries: accounts.map((account) => linkedBalanceQuery(account, isShown)) });
  return accounts.flatMap((account, index) => {
    const raw = parseLegacyUsdceRaw(balances[index]?.data?.usdceRaw);
    if (raw === 0n) return [];
    return {
      id: `usdce:${account.accountId}`,
      stage: 'unfinished' as const,
      title: getLinkedAccountDisplayLabel(account, accounts, t),
      amount: `${formatUsdce(raw)} USDC.e`,
      detail: t(
        'portfolio.linkedUsdce.detail',
        'No total counts it. Open this account once on Polymarket’s website to use it.',
      ),
      action: t('portfolio.linkedUsdce.open', 'Open website'),
      open: () => void openLink(POLYMARKET_WEB_URL),
    };
  });
}
