import { formatUsd } from '@/core/figures';
import { parseNumeric } from '@/core/records';
import { getFeeOnTop } from '../relay/feeOnTop';
import type { RelayQuote } from '../relay/relayRecords';

/** What a person is shown of a quote. Each is missing when the bridge did not say it. */
interface DepositQuoteSummary {
  /** In whole tokens, with two decimals. */
  receive?: string;
  /** Out of the amount. */
  fee?: string;
  /** Beside it, in dollars. */
  feeOnTopUsd: number;
  time?: string;
}

export function summarizeDepositQuote(
  quote: Pick<RelayQuote, 'details' | 'fees' | 'asked'>,
): DepositQuoteSummary {
  const { details, fees } = quote;
  const feeOnTopUsd = getFeeOnTop(quote);
  const receive = parseNumeric(details.currencyOut.amountFormatted);
  return {
    receive: receive?.toFixed(2),
    fee: formatFee(fees.relayer?.amountUsd, feeOnTopUsd),
    feeOnTopUsd,
    time: details.timeEstimate ? `~${details.timeEstimate}s` : undefined,
  };
}

function formatFee(amountUsd: string | number | undefined, onTopUsd: number): string | undefined {
  const whole = parseNumeric(amountUsd);
  if (whole === undefined) return undefined;
  const fee = Math.max(0, whole - onTopUsd);
  return fee > 0 && fee < 0.01 ? '<$0.01' : formatUsd(fee);
}
