import * as v from 'valibot';
import { FilledText, knownItems, whenGiven } from '@/core/schemas';

/** What the backend says about somebody's first bet, which it pays for. It is used only when every term in it holds. */

const BUDGET = '1.10';
const DOLLAR = 1_000_000n;
const BUDGET_MICROS = 1_100_000n;

const Decimal = v.pipe(
  v.string(),
  v.regex(/^(0|[1-9]\d*)(\.\d+)?$/),
  v.check((text) => Number.isFinite(Number(text))),
);

const DateTime = v.pipe(
  v.string(),
  v.regex(/^\d{4}-\d{2}-\d{2}T\d{2}:\d{2}(:\d{2}(\.\d+)?)?(Z|[+-]\d{2}(:?\d{2})?)?$/),
  v.check((text) => !Number.isNaN(Date.parse(text))),
);

const Address = v.pipe(v.string(), v.regex(/^0x(?!0{40})[0-9a-fA-F]{40}$/));

/** An exact dollar amount in millionths; undefined for anything that is not one. */
function micros(amount = ''): bigint | undefined {
  if (!v.is(Decimal, amount) || amount.length > 24) return undefined;
  const [whole = '0', fraction = ''] = amount.split('.');
  return fraction.length > 6 ? undefined : BigInt(whole) * DOLLAR + BigInt(fraction.padEnd(6, '0'));
}

/** The managed account that a first prediction is placed from. */
const Account = v.pipe(
  v.object({ owner: Address, address: Address, accountId: v.string() }),
  v.check(({ address, accountId }) => accountId === `managed:${address.toLowerCase()}`),
);
export type WelcomeAccount = v.InferOutput<typeof Account>;

const stake = {
  /** "1.10" for the budgeted welcome; absent for the one-dollar welcome. */
  budgetUsd: whenGiven(v.string()),
  notionalUsd: whenGiven(v.string()),
};
type Stake = { budgetUsd?: string | undefined; notionalUsd?: string | undefined };

const terms = { ...stake, userPaymentUsd: v.literal('0'), feesCovered: v.literal(true) };

function holdTerms({ budgetUsd, notionalUsd }: Stake): boolean {
  if (budgetUsd === undefined) return notionalUsd === '1';
  const notional = notionalUsd === undefined ? DOLLAR : micros(notionalUsd);
  return budgetUsd === BUDGET && notional !== undefined && notional >= DOLLAR && notional <= BUDGET_MICROS;
}

/** What a bet costs and pays, as exact decimal texts. */
const economics = {
  maximumPrice: Decimal,
  averagePrice: Decimal,
  expectedShares: Decimal,
  payoutIfCorrectUsd: Decimal,
  estimatedFeesUsd: Decimal,
  feeReserveUsd: Decimal,
  requiredCollateralUsd: Decimal,
};
type Economics = Record<keyof typeof economics, string>;
const ECONOMICS = Object.keys(economics) as (keyof Economics)[];

function holdEconomics(bet: Stake & Economics): boolean {
  const [averagePrice, maximumPrice] = [Number(bet.averagePrice), Number(bet.maximumPrice)];
  const [fees, reserve] = [micros(bet.estimatedFeesUsd), micros(bet.feeReserveUsd)];
  const [collateral, notional] = [micros(bet.requiredCollateralUsd), micros(bet.notionalUsd)];
  if (!(averagePrice > 0 && averagePrice <= maximumPrice && maximumPrice < 1)) return false;
  if (!(Number(bet.expectedShares) > 0) || bet.expectedShares !== bet.payoutIfCorrectUsd) return false;
  if (fees === undefined || reserve === undefined || reserve < fees) return false;
  if (bet.budgetUsd === undefined) return collateral === DOLLAR + reserve;
  return (
    bet.budgetUsd === BUDGET &&
    collateral === BUDGET_MICROS &&
    notional !== undefined &&
    notional >= DOLLAR &&
    notional + reserve <= BUDGET_MICROS
  );
}

const Outcome = v.pipe(
  v.object({
    index: v.picklist([0, 1]),
    label: FilledText,
    tokenId: v.pipe(v.string(), v.regex(/^[1-9]\d{0,77}$/)),
    quoteId: FilledText,
    expiresAt: DateTime,
    ...stake,
    ...economics,
  }),
  v.check((bet) => holdEconomics(bet)),
);

const Market = v.pipe(
  v.object({
    platform: v.literal('polymarket'),
    marketId: v.pipe(v.string(), v.regex(/^0x[0-9a-fA-F]{64}$/)),
    question: FilledText,
    /** The rules. */
    description: FilledText,
    /** Null when the rules name none. */
    resolutionSource: v.fallback(v.nullable(v.pipe(v.string(), v.trim(), v.nonEmpty())), null),
    imageUrl: v.fallback(v.nullable(v.string()), null),
    closesAt: v.fallback(v.nullable(DateTime), null),
    outcomes: v.strictTuple([Outcome, Outcome]),
  }),
  v.check(
    ({ outcomes: [first, second] }) => first.index !== second.index && first.tokenId !== second.tokenId,
  ),
);
export type WelcomeMarket = v.InferOutput<typeof Market>;

const campaign = {
  campaignId: FilledText,
  policyVersion: v.pipe(v.number(), v.safeInteger(), v.minValue(0)),
};
/** A look at the screens, with which nothing can be bought, is never taken for the real thing. */
const NotReadOnly = v.optional(
  v.pipe(
    v.unknown(),
    v.check((readOnly) => readOnly !== true),
  ),
);

const Offer = v.object({
  eligible: v.literal(true),
  readOnly: NotReadOnly,
  account: Account,
  ...campaign,
  terms: v.pipe(
    v.object(terms),
    v.check((offered) => holdTerms(offered)),
  ),
  controlledTest: whenGiven(v.literal(true)),
  remainingCreditUsd: whenGiven(Decimal),
});

const NoOffer = v.pipe(
  v.object({ eligible: v.literal(false), readOnly: NotReadOnly }),
  v.transform(() => ({ eligible: false }) as const),
);

const ranked = {
  rankedBy: v.literal('volume24h'),
  markets: v.pipe(
    knownItems(Market),
    v.maxLength(10),
    v.check(
      (markets) => new Set(markets.map(({ marketId }) => marketId.toLowerCase())).size === markets.length,
    ),
  ),
};

const OfferAnswer = v.variant('eligible', [NoOffer, Offer]);
const MarketsAnswer = v.variant('eligible', [NoOffer, v.object({ ...Offer.entries, ...ranked })]);
const PreviewMarkets = v.object({
  readOnly: v.literal(true),
  eligible: v.optional(v.undefined()),
  account: Account,
  ...ranked,
});

export type FirstPredictionOffer = v.InferOutput<typeof OfferAnswer>;
export type FirstPredictionMarkets = v.InferOutput<typeof MarketsAnswer>;
export type FirstPredictionPreviewMarkets = v.InferOutput<typeof PreviewMarkets>;

export interface FirstPredictionRequest {
  accountId: string;
  marketId: string;
  outcomeIndex: number;
  [field: string]: unknown;
}

const Review = v.pipe(
  v.object({
    version: v.literal('first-prediction-review-v1'),
    orderType: v.picklist(['FAK', 'FOK']),
    expiresAt: DateTime,
    quoteId: FilledText,
    account: Account,
    market: Market,
    terms: v.pipe(
      v.object({ ...terms, ...economics }),
      v.check((offered) => holdTerms(offered)),
      v.check((bet) => holdEconomics(bet)),
    ),
    outcome: v.object({ index: v.picklist([0, 1]), tokenId: v.string(), label: v.string() }),
  }),
  v.check(({ orderType, terms: { budgetUsd } }) => orderType === (budgetUsd === BUDGET ? 'FAK' : 'FOK')),
  v.check(({ market, outcome, terms: reviewed, quoteId, expiresAt }) => {
    const chosen = market.outcomes.find(({ index }) => index === outcome.index);
    return (
      chosen !== undefined &&
      chosen.tokenId === outcome.tokenId &&
      chosen.label === outcome.label &&
      chosen.quoteId === quoteId &&
      chosen.expiresAt === expiresAt &&
      (reviewed.budgetUsd !== BUDGET ||
        (chosen.budgetUsd === reviewed.budgetUsd && chosen.notionalUsd === reviewed.notionalUsd)) &&
      ECONOMICS.every((field) => chosen[field] === reviewed[field])
    );
  }),
);
export type FirstPredictionReview = v.InferOutput<typeof Review>;

const OwnReview = v.object({ readOnly: NotReadOnly, ...campaign });
const PreviewReview = v.object({ readOnly: v.literal(true) });

function read<Answer>(schema: v.GenericSchema<unknown, Answer>, response: unknown): Answer {
  const answer = v.safeParse(schema, response);
  if (!answer.success) throw new TypeError('Invalid welcome response');
  return answer.output;
}

export const parseFirstPredictionOffer = (response: unknown): FirstPredictionOffer =>
  read(OfferAnswer, response);

export function parseFirstPredictionMarkets(response: unknown, preview?: false): FirstPredictionMarkets;
export function parseFirstPredictionMarkets(response: unknown, preview: true): FirstPredictionPreviewMarkets;
export function parseFirstPredictionMarkets(response: unknown, preview = false) {
  return preview ? read(PreviewMarkets, response) : read(MarketsAnswer, response);
}

/** What is about to be bet: the terms, the market's outcome and the request must all say the same. */
export function parseFirstPredictionReview(
  response: unknown,
  preview = false,
  request?: FirstPredictionRequest,
): FirstPredictionReview {
  read<unknown>(preview ? PreviewReview : OwnReview, response);
  const isAsked = ({ account, market, outcome }: FirstPredictionReview) =>
    request === undefined ||
    (account.accountId === request.accountId &&
      market.marketId.toLowerCase() === request.marketId.toLowerCase() &&
      outcome.index === request.outcomeIndex);
  return read(v.pipe(Review, v.check(isAsked)), response);
}
