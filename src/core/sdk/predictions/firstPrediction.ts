import { isRecord, readText, type UnknownRecord } from '@/core/records';

/** The managed account that a first prediction is placed from. */
export interface WelcomeAccount {
  owner: string;
  address: string;
  accountId: string;
}

interface WelcomeTerms {
  /** "1.10" for the budgeted welcome; absent for the one-dollar welcome. */
  budgetUsd?: string;
  notionalUsd?: string;
  userPaymentUsd: '0';
  feesCovered: true;
}

const ECONOMICS = [
  'maximumPrice',
  'averagePrice',
  'expectedShares',
  'payoutIfCorrectUsd',
  'estimatedFeesUsd',
  'feeReserveUsd',
  'requiredCollateralUsd',
] as const;

/** What a bet costs and pays, as exact decimal texts. */
type WelcomeEconomics = Record<(typeof ECONOMICS)[number], string>;

interface WelcomeOutcome extends WelcomeEconomics {
  index: 0 | 1;
  label: string;
  tokenId: string;
  quoteId: string;
  expiresAt: string;
  budgetUsd?: string;
  notionalUsd?: string;
}

export interface WelcomeMarket {
  platform: 'polymarket';
  marketId: string;
  question: string;
  description: string;
  resolutionSource: string | null;
  imageUrl?: string | null;
  closesAt?: string | null;
  volume24h: number;
  outcomes: [WelcomeOutcome, WelcomeOutcome];
}

interface EligibleOffer {
  eligible: true;
  account: WelcomeAccount;
  campaignId: string;
  policyVersion: number;
  terms: WelcomeTerms;
  controlledTest?: true;
  remainingCreditUsd?: string;
}

export type FirstPredictionOffer = { eligible: false } | EligibleOffer;

interface RankedMarkets {
  rankedBy: 'volume24h';
  markets: WelcomeMarket[];
}

export type FirstPredictionMarkets = { eligible: false } | (EligibleOffer & RankedMarkets);
export type FirstPredictionPreviewMarkets = RankedMarkets & { readOnly: true; account: WelcomeAccount };

export interface FirstPredictionRequest {
  accountId: string;
  marketId: string;
  outcomeIndex: number;
  [field: string]: unknown;
}

export interface FirstPredictionReview {
  version: 'first-prediction-review-v1';
  orderType: 'FAK' | 'FOK';
  expiresAt: string;
  quoteId: string;
  readOnly?: boolean;
  campaignId?: string;
  policyVersion?: number;
  account: WelcomeAccount;
  market: WelcomeMarket;
  terms: WelcomeTerms & WelcomeEconomics;
  outcome: { index: 0 | 1; tokenId: string; label: string };
}

const BUDGET = '1.10';
const DOLLAR = 1_000_000n;
const BUDGET_MICROS = 1_100_000n;

/** An answer about somebody's first, paid-for bet is used only when every term in it holds. */
function demand(holds: boolean): asserts holds {
  if (!holds) throw new TypeError('Invalid welcome response');
}

const isText = (value: unknown): value is string => readText(value) !== undefined;

const isDecimal = (value: unknown): value is string =>
  typeof value === 'string' && /^(0|[1-9]\d*)(\.\d+)?$/.test(value) && Number.isFinite(Number(value));

const isDateTime = (value: unknown) =>
  typeof value === 'string' &&
  /^\d{4}-\d{2}-\d{2}T\d{2}:\d{2}(:\d{2}(\.\d+)?)?(Z|[+-]\d{2}(:?\d{2})?)?$/.test(value) &&
  !Number.isNaN(Date.parse(value));

const isAddress = (value: unknown): value is string =>
  typeof value === 'string' && /^0x[0-9a-fA-F]{40}$/.test(value) && !/^0x0{40}$/.test(value);

/** An exact dollar amount in millionths; undefined for anything that is not one. */
function micros(value: unknown): bigint | undefined {
  if (!isDecimal(value) || value.length > 24) return undefined;
  const [whole = '0', fraction = ''] = value.split('.');
  return fraction.length > 6 ? undefined : BigInt(whole) * DOLLAR + BigInt(fraction.padEnd(6, '0'));
}

function checkAccount(account: unknown): void {
  demand(isRecord(account) && isAddress(account.owner) && isAddress(account.address));
  demand(account.accountId === `managed:${String(account.address).toLowerCase()}`);
}

function checkCampaign(response: UnknownRecord): void {
  demand(isText(response.campaignId));
  demand(Number.isSafeInteger(response.policyVersion) && Number(response.policyVersion) >= 0);
}

function checkTerms(terms: unknown): asserts terms is UnknownRecord {
  demand(isRecord(terms) && terms.userPaymentUsd === '0' && terms.feesCovered === true);
  if (terms.budgetUsd === undefined) {
    demand(terms.notionalUsd === '1');
  } else {
    const notional = terms.notionalUsd === undefined ? DOLLAR : micros(terms.notionalUsd);
    demand(terms.budgetUsd === BUDGET);
    demand(notional !== undefined && notional >= DOLLAR && notional <= BUDGET_MICROS);
  }
}

function checkEconomics(terms: UnknownRecord): void {
  demand(ECONOMICS.every((field) => isDecimal(terms[field])));
  const averagePrice = Number(terms.averagePrice);
  const maximumPrice = Number(terms.maximumPrice);
  demand(averagePrice > 0 && averagePrice <= maximumPrice && maximumPrice < 1);
  demand(Number(terms.expectedShares) > 0 && terms.expectedShares === terms.payoutIfCorrectUsd);

  const fees = micros(terms.estimatedFeesUsd);
  const reserve = micros(terms.feeReserveUsd);
  const collateral = micros(terms.requiredCollateralUsd);
  demand(fees !== undefined && reserve !== undefined && reserve >= fees);
  if (terms.budgetUsd === undefined) {
    demand(collateral === DOLLAR + reserve);
  } else {
    const notional = micros(terms.notionalUsd);
    demand(terms.budgetUsd === BUDGET && collateral === BUDGET_MICROS);
    demand(notional !== undefined && notional >= DOLLAR && notional + reserve <= BUDGET_MICROS);
  }
}

function checkOutcome(outcome: unknown): asserts outcome is UnknownRecord {
  demand(isRecord(outcome) && (outcome.index === 0 || outcome.index === 1));
  demand(isText(outcome.label) && isText(outcome.quoteId) && isDateTime(outcome.expiresAt));
  demand(typeof outcome.tokenId === 'string' && /^[1-9]\d{0,77}$/.test(outcome.tokenId));
  checkEconomics(outcome);
}

/** Also turns a blank resolution source into none at all. */
function checkMarket(market: unknown): asserts market is WelcomeMarket & UnknownRecord {
  demand(isRecord(market) && market.platform === 'polymarket');
  demand(typeof market.marketId === 'string' && /^0x[0-9a-fA-F]{64}$/.test(market.marketId));
  demand(isText(market.question) && isText(market.description));
  if (typeof market.resolutionSource === 'string' && market.resolutionSource.trim() === '') {
    market.resolutionSource = null;
  }
  demand(market.resolutionSource === null || isText(market.resolutionSource));
  demand(market.imageUrl === undefined || market.imageUrl === null || typeof market.imageUrl === 'string');
  demand(market.closesAt === undefined || market.closesAt === null || isDateTime(market.closesAt));
  demand(Number.isFinite(market.volume24h) && Number(market.volume24h) >= 0);
  demand(Array.isArray(market.outcomes) && market.outcomes.length === 2);
  const [first, second] = market.outcomes as unknown[];
  checkOutcome(first);
  checkOutcome(second);
  demand(first.index !== second.index && first.tokenId !== second.tokenId);
}

export function parseFirstPredictionOffer(response: unknown): FirstPredictionOffer {
  demand(isRecord(response) && typeof response.eligible === 'boolean' && response.readOnly !== true);
  if (!response.eligible) return { eligible: false };
  demand(response.controlledTest === undefined || response.controlledTest === true);
  checkAccount(response.account);
  checkCampaign(response);
  checkTerms(response.terms);
  demand(response.remainingCreditUsd === undefined || isDecimal(response.remainingCreditUsd));
  return response as unknown as EligibleOffer;
}

export function parseFirstPredictionMarkets(response: unknown, preview?: false): FirstPredictionMarkets;
export function parseFirstPredictionMarkets(response: unknown, preview: true): FirstPredictionPreviewMarkets;
export function parseFirstPredictionMarkets(response: unknown, preview = false): unknown {
  demand(isRecord(response));
  if (preview) {
    demand(response.readOnly === true && response.eligible === undefined);
    checkAccount(response.account);
  } else {
    const offer = parseFirstPredictionOffer(response);
    if (!offer.eligible) return offer;
  }
  demand(response.rankedBy === 'volume24h' && Array.isArray(response.markets));
  demand(response.markets.length <= 10);
  const ids = response.markets.map((market: unknown) => {
    checkMarket(market);
    return market.marketId.toLowerCase();
  });
  demand(new Set(ids).size === ids.length);
  return response;
}

/** What is about to be bet: the terms, the market's outcome and the request must all say the same. */
export function parseFirstPredictionReview(
  response: unknown,
  preview = false,
  request?: FirstPredictionRequest,
): FirstPredictionReview {
  demand(isRecord(response) && response.version === 'first-prediction-review-v1');
  const { account, market, terms, outcome } = response;
  demand(isDateTime(response.expiresAt) && isText(response.quoteId));
  if (preview) demand(response.readOnly === true);
  else {
    demand(response.readOnly !== true);
    checkCampaign(response);
  }
  checkAccount(account);
  checkMarket(market);
  checkTerms(terms);
  checkEconomics(terms);
  demand(response.orderType === (terms.budgetUsd === BUDGET ? 'FAK' : 'FOK'));

  demand(isRecord(outcome));
  const chosen = market.outcomes.find(({ index }) => index === outcome.index);
  demand(chosen !== undefined);
  demand(chosen.tokenId === outcome.tokenId && chosen.label === outcome.label);
  demand(chosen.quoteId === response.quoteId && chosen.expiresAt === response.expiresAt);
  if (terms.budgetUsd === BUDGET) {
    demand(chosen.budgetUsd === terms.budgetUsd && chosen.notionalUsd === terms.notionalUsd);
  }
  demand(ECONOMICS.every((field) => chosen[field] === terms[field]));

  if (request) {
    demand(isRecord(account) && account.accountId === request.accountId);
    demand(market.marketId.toLowerCase() === String(request.marketId).toLowerCase());
    demand(outcome.index === request.outcomeIndex);
  }
  return response as unknown as FirstPredictionReview;
}
