import * as v from 'valibot';
import { anyRecord, maybe, plainObject } from '@/core/schemas';
import type { RelayStepItem } from '@/core/wallet/secure/relaySteps';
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

const Side = v.fallback(
  plainObject({
    /** In base units. */
    amount: MaybeText,
    /** The least that arrives, in base units. */
    minimumAmount: MaybeText,
    amountFormatted: MaybeText,
    amountUsd: maybe(v.union([v.string(), v.number()])),
    currency: maybe(plainObject({ chainId: Count, address: MaybeText, symbol: MaybeText, decimals: Count })),
  }),
  {},
);
const Fee = maybe(plainObject({ amountUsd: maybe(v.union([v.string(), v.number()])) }));

const Quote = v.object({
  steps: v.array(
    v.object({
      id: MaybeText,
      /** Relay's name for the whole transfer, under which it tells its status. */
      requestId: MaybeText,
      depositAddress: MaybeText,
      items: v.nullish(v.array(anyRecord<RelayStepItem>()), []),
    }),
  ),
  details: v.object({
    sender: MaybeText,
    recipient: MaybeText,
    currencyIn: Side,
    currencyOut: Side,
    /** In seconds. */
    timeEstimate: Count,
  }),
  fees: v.fallback(plainObject({ gas: Fee, relayer: Fee, app: Fee, subsidized: Fee }), {}),
});

export type RelayQuote = v.InferOutput<typeof Quote> & {
  /** When it came, by this device's clock: a quote is good for `RELAY_QUOTE_TTL_MS`. */
  receivedAt: number;
  /** For which amount it was asked. The bridge may put its fee on top of that. */
  asked?: string;
};

/** Reads Relay's answer; throws when it is no quote at all. What a quote leaves out is judged by its check. */
export function readRelayQuote(answer: unknown, asked?: string): RelayQuote {
  const read = v.safeParse(Quote, answer);
  if (!read.success) {
    throw new Error(t('relay.incompleteQuote', 'The bridge returned an incomplete quote.'));
  }
  return { ...read.output, receivedAt: Date.now(), asked };
}
