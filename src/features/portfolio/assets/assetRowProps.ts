import { HIDDEN } from '@/core/assets/formatters/hidden';
import { formatTokenAmount } from '@/core/assets/formatters/values';
import { formatUsd } from '@/core/figures';
import type { ConvertBlockedReason, ConvertibleAsset } from '@/features/transfers/convert/convertibleAssets';
import type { ConvertibleAssetRowProps } from '@/ui/display/ConvertibleAssetRow';
import { t } from '@/ui/language';

/** What a row tells of an asset. */
export type ListedAsset = Pick<
  ConvertibleAsset,
  'assetKey' | 'symbol' | 'chainID' | 'chainLabel' | 'logoURI' | 'uiAmount' | 'valueUsd'
>;

/** Whether the sum of their values is what they are worth. */
export const areAllValued = (assets: readonly ListedAsset[]): boolean =>
  assets.every(({ valueUsd }) => valueUsd !== undefined);

/** Why an asset can't be turned into cash. Read at every use, so that it follows the language. */
export const BLOCKED_REASON_LABEL: Readonly<Record<ConvertBlockedReason, string>> = {
  get 'below-minimum'() {
    return t('assets.belowMinimum', 'Below $1 minimum');
  },
  get 'unsupported-route'() {
    return t('assets.unsupportedRoute', 'Not supported yet');
  },
  get 'cash-out'() {
    return t('assets.keptForCashOut', 'Kept for your cash-out');
  },
};

/** The row of one asset. Amounts of tokens stay readable while balances are hidden; what they are worth does not. */
export function toAssetRowProps(
  { assetKey, symbol, chainID, chainLabel, logoURI, uiAmount, valueUsd }: ListedAsset,
  isBalanceHidden: boolean,
): Omit<ConvertibleAssetRowProps, 'state' | 'reason' | 'onConvert'> {
  const value = valueUsd === undefined ? '—' : `≈ ${formatUsd(valueUsd)}`;
  return {
    symbol,
    detail: `${formatTokenAmount(uiAmount)} ${symbol} · ${chainLabel}`,
    value: isBalanceHidden ? HIDDEN : value,
    chainID,
    logoURI,
    testID: `portfolio.asset.${assetKey}`,
  };
}
