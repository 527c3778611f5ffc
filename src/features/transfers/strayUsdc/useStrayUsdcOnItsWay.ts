import type { MoneyOnItsWay } from '@/core/moneyOnItsWay';
import { openScreen } from '@/frame/navigationGuard';
import { useIsScreenShown } from '@/frame/useIsScreenShown';
import { useTranslation } from '@/ui/language';
import { formatUsdce } from '../usdce/legacyUsdce';
import { useStrayUsdc } from './useStrayUsdc';

/** What an exchange has paid into the trading account, until it is in the person's own wallet. */
export function useStrayUsdcOnItsWay(): MoneyOnItsWay[] {
  const { t } = useTranslation();
  const { amount, untold } = useStrayUsdc(useIsScreenShown());
  if (amount === 0n && !untold) return [];
  return [
    {
      id: 'stray-usdc',
      stage: untold ? 'moving' : 'unfinished',
      title: t('strayUsdc.title', 'Plain USDC in your trading account'),
      amount: `${formatUsdce(untold ? BigInt(untold.move.amount) : amount)} USDC`,
      detail: untold
        ? t('relay.status.unconfirmed', 'Not confirmed yet')
        : t('strayUsdc.uncounted', 'No total counts it until you move it to your own wallet.'),
      action: t('chat.message.details', 'Details'),
      open: () => openScreen('/settings/wallet-addresses'),
    },
  ];
}
