import { formatUsd } from '@/core/figures';
import type { InfoRowProps } from './InfoRow';

/** Modes in which perpetuals and spot share their collateral. */
const UNIFIED_MODES = ['unifiedAccount', 'portfolioMargin'];

const amountOf = (text: string | undefined): number => Number(text ?? 0);

export const formatUnifiedAccountCurrency = (amount: number): string => formatUsd(amount);

/** How the exchange comes to what somebody can trade with. */
export async function loadUnifiedAccountRows(user: string): Promise<InfoRowProps[]> {
  const [{ getInfoClient }, { fetchBuilderConfig, parseMaxBuilderFeeValue }] = await Promise.all([
    import('@/core/hyperliquid/clients'),
    import('@/core/hyperliquid/approvals/builderConfig'),
  ]);
  const info = getInfoClient();
  const [abstraction, perps, spot, referral, fee] = await Promise.all([
    info.userAbstraction({ user }),
    info.clearinghouseState({ user }),
    info.spotClearinghouseState({ user }),
    info.referral({ user }),
    // The built-in builder may not be the one that people approve.
    fetchBuilderConfig().then(({ builderAddress: builder }) => info.maxBuilderFee({ user, builder })),
  ]);
  const accountValue = amountOf(perps.marginSummary?.accountValue);
  const marginUsed = amountOf(perps.marginSummary?.totalMarginUsed);
  const perpsAvailable = Math.max(0, accountValue - marginUsed);
  const usdc = spot.balances.find(({ coin }) => coin.toUpperCase() === 'USDC');
  const total = amountOf(usdc?.total);
  const hold = amountOf(usdc?.hold);
  const isUnified = UNIFIED_MODES.includes(abstraction);
  const builderFee = parseMaxBuilderFeeValue(fee);
  const amounts = {
    'perps accountValue': accountValue,
    'perps marginUsed': marginUsed,
    'perps available': perpsAvailable,
    'spot USDC total': total,
    'spot USDC hold': hold,
    'spot USDC available': total - hold,
    'UI Available to Trade': perpsAvailable + (isUnified ? total - hold : 0),
  };
  return [
    { label: 'userAbstraction', value: abstraction },
    ...Object.entries(amounts).map(([label, amount]) => ({
      label,
      value: formatUnifiedAccountCurrency(amount),
    })),
    { label: 'mode isUnified', value: isUnified ? 'yes' : 'no' },
    {
      label: 'builder fee approved',
      // In tenths of a basis point.
      value: builderFee > 0 ? `yes (${(builderFee / 1000).toFixed(4)}%)` : 'NO',
    },
    { label: 'referrer', value: referral?.referredBy?.code ?? '(none)' },
  ];
}
