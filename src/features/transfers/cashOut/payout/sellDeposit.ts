import { isEvmAddress } from '@/core/chains/evm/address';
import { APP_CHAIN } from '@/core/sdk/chains';
import { sameEvmAddress } from '@/core/wallet/signing/sameEvmAddress';
import { normalizeRampNetwork } from '@/features/ramp/catalog/rampAssets';
import type { SellDepositPayload } from '@/features/ramp/web/rampWebViewPayload';
import { t } from '@/ui/language';
import { CASH_OUT_BASE_USDC_ADDRESS } from '../cashOutModel';

/** What MoonPay's page wants, once it is clear that it wants USDC on Base. Throws otherwise. */
export function readSellDeposit(
  deposit: SellDepositPayload,
  { cashOutId, currencyCode }: { cashOutId: string; currencyCode: string },
): { address: string; amount: string } {
  const { depositWalletAddress: address, cryptoCurrency, network, contractAddress } = deposit;
  const transactionId = deposit.transactionId?.trim();
  // The app's own id says nothing about an order of MoonPay's.
  if (!transactionId || transactionId === cashOutId) {
    throw new Error(t('cashOut.deposit.noId', 'MoonPay provider transaction ID is missing.'));
  }
  if (deposit.depositWalletAddressTag) {
    throw new Error(t('cashOut.deposit.tag', 'Destination tags are not supported.'));
  }
  const isBaseUsdc =
    cryptoCurrency?.toLowerCase() === currencyCode.toLowerCase() &&
    (!network || normalizeRampNetwork(network) === APP_CHAIN.BASE) &&
    (!contractAddress || sameEvmAddress(contractAddress, CASH_OUT_BASE_USDC_ADDRESS));
  if (!isBaseUsdc) {
    throw new Error(t('cashOut.deposit.otherAsset', 'MoonPay requested a different asset or network.'));
  }
  if (!isEvmAddress(address)) {
    throw new Error(t('cashOut.deposit.badAddress', 'MoonPay returned an invalid deposit address.'));
  }
  return { address, amount: deposit.cryptoAmountExact ?? String(deposit.cryptoAmount ?? '') };
}
