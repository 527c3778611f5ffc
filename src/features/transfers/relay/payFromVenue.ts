import {
  securePolymarketService,
  type VenueTransferResult,
} from '@/core/chains/venue/securePolymarketService';
import { readEvmStep } from '@/core/wallet/secure/relaySteps';
import { getRelayDepositAddress } from '@/features/send/relayQuoteSteps';
import { t } from '@/ui/language';
import type { RelayQuote } from './relayRecords';

const refused = (error: string): VenueTransferResult => ({ success: false, error });

/** Pays for a quote out of the person's account on Polymarket. Hand it to `runRelayQuote` as `pay`. */
export async function payFromPolymarket(
  quote: RelayQuote,
  { proxyAddress, useDepositAddress }: { proxyAddress: string; useDepositAddress: boolean },
): Promise<VenueTransferResult> {
  if (useDepositAddress) {
    const depositAddress = getRelayDepositAddress(quote);
    if (!depositAddress) {
      return refused(t('relay.noDepositAddress', 'Relay returned a quote without a deposit address.'));
    }
    const amount = quote.details.currencyIn.amount ?? '0';
    return securePolymarketService.unwrapPusdAndTransferUsdceFromProxy(depositAddress, amount, proxyAddress);
  }
  // An approval and the payment that needs it go together: one without the other would strand the money.
  const items = quote.steps.flatMap((step) => step.items).filter(({ data }) => data);
  const calls = items.map(readEvmStep);
  const [first, ...others] = calls.flatMap((call) => (call ? [toCall(call)] : []));
  if (!first || others.length + 1 < items.length) {
    return refused(t('relay.noTransaction', 'Relay returned a quote without transaction data.'));
  }
  return securePolymarketService.bridgeFromProxy(
    others.length === 0 ? { ...first, proxyAddress } : { transactions: [first, ...others], proxyAddress },
  );
}

const toCall = ({ to, data, value }: NonNullable<ReturnType<typeof readEvmStep>>) => ({
  to,
  data: data ?? '0x',
  value: String(value ?? '0'),
});
