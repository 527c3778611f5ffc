/*
 * Sends the requests for the welcome bet and for ordinary trading on one platform. Welcome calls
 * carry a fixed header, and their answers pass through the parsers of firstPrediction, so the
 * caller gets typed data or an error. Trading calls return their answers as unknown. They name the
 * platform chosen in the constructor, in the query when reading and in the body when posting,
 * mostly by way of postWithPlatform.
 */
import { segment } from '@/core/backendPaths';
import { BaseService, type RequestOptions, type SdkConnection } from '../BaseService';
import {
  type FirstPredictionMarkets,
  type FirstPredictionOffer,
  type FirstPredictionPreviewMarkets,
  type FirstPredictionRequest,
  type FirstPredictionReview,
  parseFirstPredictionMarkets,
  parseFirstPredictionOffer,
  parseFirstPredictionReview,
} from './firstPrediction';

const PREDICTIONS = '/v1/predictions';
const WELCOME = `${PREDICTIONS}/first-prediction`;
/**
 * The preview has a path of its own outside PREDICTIONS, and its answers are parsed with the
 * preview flag set.
 */
const PREVIEW = '/admin/first-prediction/preview';
/** Tells the backend which welcome this app can show. */
const WELCOME_HEADERS = { 'X-Nuvra-Welcome-Budget': '1.10' };

/** Trading on one venue with the backend's help, and the first bet that is on the house. */
export class PredictionService extends BaseService {
  private readonly platform: string;

  constructor(sdk: SdkConnection, platform = 'polymarket') {
    super(sdk);
    this.platform = platform;
  }

  async getFirstPredictionOffer(accountId?: string): Promise<FirstPredictionOffer> {
    return parseFirstPredictionOffer(await this.get(`${WELCOME}/offer`, welcomeOptions(accountId)));
  }

  async getFirstPredictionMarkets(accountId?: string): Promise<FirstPredictionMarkets> {
    return parseFirstPredictionMarkets(await this.get(`${WELCOME}/markets`, welcomeOptions(accountId)));
  }

  /**
   * The request goes to the parser as well as to the backend, so that a review for another
   * account, market or outcome than the one asked for is refused.
   */
  async prepareFirstPrediction(request: FirstPredictionRequest): Promise<FirstPredictionReview> {
    const body = await this.post(`${WELCOME}/prepare`, request, welcomeOptions());
    return parseFirstPredictionReview(body, false, request);
  }

  /**
   * The flag selects the preview form of the list, which is marked read-only and says nothing of
   * eligibility. An ordinary list is refused here.
   */
  async getFirstPredictionPreviewMarkets(accountId?: string): Promise<FirstPredictionPreviewMarkets> {
    const body = await this.get(`${PREVIEW}/markets`, welcomeOptions(accountId));
    return parseFirstPredictionMarkets(body, true);
  }

  async prepareFirstPredictionPreview(request: FirstPredictionRequest): Promise<FirstPredictionReview> {
    const body = await this.post(`${PREVIEW}/prepare`, request, welcomeOptions());
    return parseFirstPredictionReview(body, true, request);
  }

  /**
   * Puts its body together by hand, so that an empty address becomes undefined just like a missing
   * one.
   */
  getAuthMessage(address?: string): Promise<unknown> {
    return this.post(`${PREDICTIONS}/auth`, { platform: this.platform, address: address || undefined });
  }

  verifyAuth(request: object): Promise<unknown> {
    return this.postWithPlatform('/auth/verify', request);
  }

  prepareSetup(address: string): Promise<unknown> {
    return this.postWithPlatform('/setup/prepare', { address });
  }

  executeSetup(request: object): Promise<unknown> {
    return this.postWithPlatform('/setup/execute', request);
  }

  prepareOrder(request: object): Promise<unknown> {
    return this.postWithPlatform('/orders/prepare', request);
  }

  /** The key lets the venue recognise a repeated order. */
  submitOrder(request: object, idempotencyKey: string): Promise<unknown> {
    // The key goes in a header and not in the body. Nothing here makes or keeps it, so a caller
    // that repeats an order has to pass the same key again.
    return this.postWithPlatform('/orders/submit', request, { 'X-Idempotency-Key': idempotencyKey });
  }

  cancelOrders(request: object): Promise<unknown> {
    return this.postWithPlatform('/orders/cancel', request);
  }

  getOrders(): Promise<unknown> {
    return this.get(`${PREDICTIONS}/orders`, { params: { platform: this.platform } });
  }

  getOrder(orderId: string): Promise<unknown> {
    return this.get(`${PREDICTIONS}/orders/${segment(orderId)}`, { params: { platform: this.platform } });
  }

  /** A platform in the query replaces the service's own here. */
  getOrderMatches(query: RequestOptions['params'] = {}): Promise<unknown> {
    // The query is spread last, which is what lets its platform win; getOrders and getOrder offer
    // no such choice.
    return this.get(`${PREDICTIONS}/orders/matches`, { params: { platform: this.platform, ...query } });
  }

  getPositions(address: string): Promise<unknown> {
    return this.get(`${PREDICTIONS}/positions`, { params: { platform: this.platform, address } });
  }

  /**
   * Builds the same body as prepareApprovals, so equal arguments ask about and prepare the same
   * wallet.
   */
  getApprovalStatus(address: string, proxyAddress?: string, walletType?: string): Promise<unknown> {
    return this.postWithPlatform('/approvals/status', approvalOf(address, proxyAddress, walletType));
  }

  prepareApprovals(address: string, proxyAddress?: string, walletType?: string): Promise<unknown> {
    return this.postWithPlatform('/approvals/prepare', approvalOf(address, proxyAddress, walletType));
  }

  executeApprovals(request: object): Promise<unknown> {
    return this.postWithPlatform('/approvals/execute', request);
  }

  prepareRedeem(request: object): Promise<unknown> {
    return this.postWithPlatform('/redeem/prepare', request);
  }

  executeRedeem(request: object): Promise<unknown> {
    return this.postWithPlatform('/redeem/execute', request);
  }

  /**
   * The platform comes after the spread, so one inside the request is overwritten, the reverse of
   * getOrderMatches. The path needs its leading slash: "/orders/submit" becomes
   * "/v1/predictions/orders/submit".
   */
  private postWithPlatform(path: string, request: object, headers?: HeadersInit): Promise<unknown> {
    return this.post(`${PREDICTIONS}${path}`, { ...request, platform: this.platform }, { headers });
  }
}

/**
 * An empty account id counts as none. The two prepare calls pass no id here, because their request
 * already holds it in the body.
 */
const welcomeOptions = (accountId?: string): RequestOptions => ({
  headers: WELCOME_HEADERS,
  params: { accountId: accountId || undefined },
});

/**
 * Empty text in the two optional values becomes undefined, so "" and a missing argument mean the
 * same. The address is required and goes through unchanged.
 */
const approvalOf = (address: string, proxyAddress?: string, walletType?: string) => ({
  address,
  proxyAddress: proxyAddress || undefined,
  walletType: walletType || undefined,
});
