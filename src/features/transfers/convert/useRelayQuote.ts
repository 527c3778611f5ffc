import { useMutation } from '@tanstack/react-query';
import { retryOnce } from '@/core/query/queryClient';
import { useNuvraSDK } from '@/core/sdk/NuvraSDKProvider';
import { checkRelayQuote, wantsDepositAddress } from '../relay/checkRelayQuote';
import { type RelayQuote, type RelayQuoteRequest, readRelayQuote } from '../relay/relayRecords';

export const relayKeys = {
  base: () => ['relay'] as const,
  quote: () => ['relay', 'quote'] as const,
};

/** Asks Relay for a quote, and hands on only one that is for what was asked. Whoever asks reports the failures. */
export function useRelayQuote() {
  const { sdk } = useNuvraSDK();
  return useMutation({
    mutationKey: relayKeys.quote(),
    async mutationFn(request: RelayQuoteRequest): Promise<RelayQuote> {
      if (!sdk?.bridge) throw new Error('SDK not initialized');
      const answer = wantsDepositAddress(request)
        ? sdk.bridge.getDepositAddressQuote({
            ...request,
            refundTo: request.refundTo ?? '',
            useDepositAddress: true,
          })
        : sdk.bridge.getQuote(request);
      const quote = readRelayQuote(await answer, request.amount);
      const check = checkRelayQuote(quote, request);
      if (!check.valid) throw new Error(check.message);
      return quote;
    },
    retry: retryOnce,
    onError: () => undefined,
  });
}
