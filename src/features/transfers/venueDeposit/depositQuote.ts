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
  const receive = Number(details.currencyOut.amountFormatted ?? Number.NaN);
  return {
    receive: Number.isFinite(receive) ? receive.toFixed(2) : undefined,
    fee: formatFee(fees.relayer?.amountUsd),
    time: details.timeEstimate ? `~${details.timeEstimate}s` : undefined,
  };
}

function formatFee(amountUsd: string | number | undefined): string | undefined {
  const fee = amountUsd === undefined || amountUsd === '' ? Number.NaN : Number(amountUsd);
  if (!Number.isFinite(fee)) return undefined;
  return fee > 0 && fee < 0.01 ? '<$0.01' : `$${fee.toFixed(2)}`;
}
