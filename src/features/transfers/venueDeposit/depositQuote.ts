import { formatUsd } from '@/core/figures';
import { parseNumeric } from '@/core/records';
import type { RelayQuote } from '../relay/relayRecords';

/** What a person is shown of a quote. Each is missing when the bridge did not say it. */
interface DepositQuoteSummary {
  /** In whole tokens, with two decimals. */
  receive?: string;
  fee?: string;
  time?: string;
}

export function summarizeDepositQuote({
  details,
  fees,
}: Pick<RelayQuote, 'details' | 'fees'>): DepositQuoteSummary {
  const receive = parseNumeric(details.currencyOut.amountFormatted);
  return {
    receive: receive?.toFixed(2),
    fee: formatFee(fees.relayer?.amountUsd),
    time: details.timeEstimate ? `~${details.timeEstimate}s` : undefined,
  };
}

function formatFee(amountUsd: string | number | undefined): string | undefined {
  const fee = parseNumeric(amountUsd);
  if (fee === undefined) return undefined;
  return fee > 0 && fee < 0.01 ? '<$0.01' : formatUsd(fee);
}
