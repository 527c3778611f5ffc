import type { NoteLeaving } from '@/core/chains/sendTrace';
import {
  securePolymarketService,
  type VenueTransferResult,
} from '@/core/chains/venue/securePolymarketService';
import { noteOwner, OwnerChangedError } from '@/core/session/owner';
import { reviewRelaySteps } from '@/core/wallet/secure/relay/reviewRelaySteps';
import { type RelayStepItem, readEvmStep } from '@/core/wallet/secure/relaySteps';
import type { Reviewed } from '@/core/wallet/signing/review';
import { t } from '@/ui/language';
import { getRelayDepositAddress, listRelayItems } from './relayQuoteSteps';
import type { RelayQuote, RelayQuoteRequest } from './relayRecords';
import { whyNotSent } from './whyNotSent';

const refused = (error: string): VenueTransferResult => ({ success: false, error });

/** Pays for a quote out of the person's account on Polymarket, which asked for it. Hand it to `runRelayQuote` as `pay`. */
export async function payFromPolymarket(
  quote: RelayQuote,
  request: RelayQuoteRequest,
  noteLeaving: NoteLeaving,
): Promise<VenueTransferResult> {
  const { user: proxyAddress } = request;
  if (request.useDepositAddress) {
    const depositAddress = getRelayDepositAddress(quote);
    if (!depositAddress) {
      return refused(t('relay.noDepositAddress', 'Relay returned a quote without a deposit address.'));
    }
    return securePolymarketService.unwrapPusdAndTransferUsdceFromProxy(
      depositAddress,
      // With a fee on top, less would not be carried on.
      quote.details.currencyIn.amount ?? request.amount,
      proxyAddress,
      noteLeaving,
    );
  }
  const items = listRelayItems(quote);
  let steps: readonly Reviewed<RelayStepItem>[];
  try {
    steps = await noteOwner().settle(reviewRelaySteps(items, request));
  } catch (error) {
    if (error instanceof OwnerChangedError) throw error;
    return refused(whyNotSent(error));
  }
  // An approval and the payment that needs it go together: one without the other would strand the money.
  const [first, ...others] = steps.flatMap((step) => readEvmStep(step.request) ?? []).map(toCall);
  if (!first) return refused(t('relay.noTransaction', 'Relay returned a quote without transaction data.'));
  const calls = others.length === 0 ? first : { transactions: [first, ...others] };
  return securePolymarketService.bridgeFromProxy({ ...calls, proxyAddress, noteLeaving });
}

const toCall = ({ to, data, value }: NonNullable<ReturnType<typeof readEvmStep>>) => ({
  to,
  data: data ?? '0x',
  value: String(value ?? '0'),
});
