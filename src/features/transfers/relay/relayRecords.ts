import * as v from 'valibot';
import { numberOrZero } from '@/core/markets/numbers';
import { maybe, plainObject } from '@/core/schemas';
import { DepositAddress, RelaySteps } from '@/core/wallet/secure/relay/quoteSteps';
import { dollarOf } from '@/core/wallet/secure/relay/relayPayment';
import { t } from '@/ui/language';

/** What the Relay bridge is asked for. The names are Relay's own. */
export interface RelayQuoteRequest {
  /** Who pays: the wallet or the account that the money leaves. */
  user: string;
  originChainId: number;
  destinationChainId: number;
  originCurrency: string;
  destinationCurrency: string;
  /** In base units of the origin currency. */
  amount: string;
  tradeType: 'EXACT_INPUT';
  /** Who gets the money. Never left out: it would then go back to `user`. */
  recipient: string;
  protocolVersion: 'preferV2';
  /** With either of these the quote names an address to pay into, in place of a call to make. */
  refundTo?: string;
  useDepositAddress?: boolean;
  explicitDeposit?: boolean;
}

const MaybeText = maybe(v.string());
const Count = maybe(v.number());
const Currency = maybe(
  plainObject({ chainId: Count, address: MaybeText, symbol: MaybeText, decimals: Count }),
);

const amount = {
  /** In base units. */
  amount: MaybeText,
  amountUsd: maybe(v.union([v.string(), v.number()])),
};
const Fee = maybe(plainObject(amount));

const Side = v.fallback(
  plainObject({
    ...amount,
    /** The least that arrives, in base units. */
    minimumAmount: MaybeText,
    amountFormatted: MaybeText,
    currency: Currency,
  }),
  {},
);

const Details = v.object({
  sender: MaybeText,
  recipient: MaybeText,
  currencyIn: Side,
  currencyOut: Side,
  /** In seconds. */
  timeEstimate: Count,
});

type Side = v.InferOutput<typeof Side>;
type Fee = Pick<Side, 'amountUsd'> | undefined;

interface Quoted {
  steps: v.InferOutput<typeof RelaySteps>;
  details: v.InferOutput<typeof Details>;
  fees: { gas?: Fee; relayer?: Fee; app?: Fee; subsidized?: Fee };
}

/** Both forms in which Relay answers: since version 3 fees have other names, and what counts for all steps is said once. */
const Answer = v.object({
  steps: RelaySteps,
  requestId: MaybeText,
  depositAddress: v.optional(DepositAddress),
  details: Details,
  fees: v.fallback(
    plainObject({
      ...{ gas: Fee, relayer: Fee, app: Fee, subsidized: Fee },
      ...{ originGas: Fee, execution: Fee, swap: Fee, platform: Fee, sponsored: Fee, currency: Currency },
    }),
    {},
  ),
  originGas: Fee,
});

function toQuoted({ steps, details, fees, ...answer }: v.InferOutput<typeof Answer>): Quoted {
  const { currencyIn, currencyOut } = details;
  const outUsd = readUsd(currencyOut);
  const feeOf = (fee: Side | undefined) => fee && { amountUsd: readUsd(fee, fees.currency) };
  const parts = [fees.execution, fees.swap, fees.platform].flatMap((part) => feeOf(part) ?? []);
  const sum = parts.reduce((total, { amountUsd }) => total + numberOrZero(amountUsd), 0);
  return {
    steps: steps.map((step) => ({
      ...step,
      requestId: step.requestId ?? answer.requestId,
      depositAddress: step.depositAddress ?? answer.depositAddress,
    })),
    details: {
      ...details,
      currencyIn: { ...currencyIn, amountUsd: readUsd(currencyIn) ?? outUsd },
      currencyOut: { ...currencyOut, amountUsd: outUsd },
    },
    fees: {
      gas: feeOf(fees.gas ?? fees.originGas ?? answer.originGas),
      relayer: feeOf(fees.relayer) ?? (parts.length > 0 ? { amountUsd: sum } : undefined),
      app: feeOf(fees.app),
      subsidized: feeOf(fees.subsidized ?? fees.sponsored),
    },
  };
}

/** Relay says nothing where it has no price. Dollars are worth what they say. */
function readUsd(
  { amount, amountUsd, currency: own }: Side,
  { chainId = 0, address = '' } = own ?? {},
): Side['amountUsd'] {
  const dollar = Number(dollarOf(chainId, address));
  return amountUsd ?? (dollar > 0 && amount ? Number(amount) / dollar : undefined);
}

export type RelayQuote = Quoted & {
  /** When it came, by this device's clock: a quote is good for `RELAY_QUOTE_TTL_MS`. */
  receivedAt: number;
  /** For which amount it was asked. The bridge may put its fee on top of that. */
  asked?: string;
};

/** Reads Relay's answer; throws when it is no quote at all. What a quote leaves out is judged by its check. */
export function readRelayQuote(answer: unknown, asked?: string): RelayQuote {
  const read = v.safeParse(Answer, answer);
  if (!read.success) {
    throw new Error(t('relay.incompleteQuote', 'The bridge returned an incomplete quote.'));
  }
  return { ...toQuoted(read.output), receivedAt: Date.now(), asked };
}
