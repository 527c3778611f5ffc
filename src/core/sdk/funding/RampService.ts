import { segment } from '@/core/backendPaths';
import { isRecord, type UnknownRecord } from '@/core/records';
import { BaseService, type RequestOptions } from '../BaseService';

/** A checkout to open, with the funding attempt that the backend opened or found for it. */
export interface RampWidgetSession extends UnknownRecord {
  fundingAttempt?: unknown;
  /** True when the backend answered a repeated request with what it had already made. */
  idempotentReplay?: boolean;
}

export interface CryptoCurrencyFilter {
  provider?: string;
  direction?: string;
  chains?: readonly string[];
  countryCode?: string;
  stateCode?: string;
  compact?: boolean;
}

type Query = RequestOptions['params'];

/** Buying and selling crypto with ordinary money, through several providers. */
export class RampService extends BaseService {
  getConfig(): Promise<unknown> {
    return this.getData('/ramp/config');
  }

  getCountries(provider?: string): Promise<unknown> {
    return this.getMember('countries', '/ramp/countries', { provider });
  }

  getFiatCurrencies(provider?: string): Promise<unknown> {
    return this.getMember('currencies', '/ramp/fiat-currencies', { provider });
  }

  getRegion(query: Query = {}): Promise<unknown> {
    return this.getData('/ramp/region', query);
  }

  getCryptoCurrencies({ chains, ...options }: CryptoCurrencyFilter = {}): Promise<unknown> {
    const query = { ...options, chains: chains?.length ? chains.join(',') : undefined };
    return this.getMember('currencies', '/ramp/crypto-currencies', query);
  }

  getPaymentMethods(query: Query = {}): Promise<unknown> {
    return this.getMember('paymentMethods', '/ramp/payment-methods', query);
  }

  getQuote(query: Query): Promise<unknown> {
    return this.getData('/ramp/quote', query);
  }

  async onboard(provider: string): Promise<unknown> {
    return dataOf(await this.post('/ramp/auth/onboard', undefined, { params: { provider } }));
  }

  async sendOtp(provider: string): Promise<unknown> {
    return dataOf(await this.post('/ramp/auth/send-otp', undefined, { params: { provider } }));
  }

  verifyOtp(request: object): Promise<unknown> {
    return this.postForData('/ramp/auth/verify-otp', request);
  }

  getKycRequirement(quoteId: string, userAccessToken?: string, provider?: string): Promise<unknown> {
    return this.getData('/ramp/kyc/requirement', { provider, quoteId, userAccessToken });
  }

  getActiveOrders(userAccessToken?: string, provider?: string): Promise<unknown> {
    return this.getMember('orders', '/ramp/orders/active', { provider, userAccessToken });
  }

  createOrder(request: object): Promise<unknown> {
    return this.postForData('/ramp/orders', request);
  }

  async createWidgetUrl(request: object): Promise<RampWidgetSession> {
    return widgetSession(await this.post('/ramp/orders/widget-url', request));
  }

  createCoinbaseWidgetUrl(request: object): Promise<RampWidgetSession> {
    return this.createWidgetUrl({ ...request, provider: 'coinbase' });
  }

  async getFundingIntentCheckout(intentId: string): Promise<RampWidgetSession> {
    return widgetSession(await this.get(`/ramp/funding-intents/${segment(intentId)}/checkout`));
  }

  /** Gives the attempt up, so that another checkout of the same intent may start. */
  async abandonFundingIntentCheckout(intentId: string, attemptId: string): Promise<unknown> {
    return dataOf(await this.delete(`/ramp/funding-intents/${segment(intentId)}/checkout`, { attemptId }));
  }

  createMoonPaySession(request: object = {}): Promise<unknown> {
    return this.postForData('/ramp/moonpay/session', request);
  }

  getMoonPayGuestEligibility(): Promise<unknown> {
    return this.getData('/ramp/moonpay/guest');
  }

  sendMoonPayGuestOtp(request: object): Promise<unknown> {
    return this.postForData('/ramp/moonpay/guest/send-otp', request);
  }

  verifyMoonPayGuestOtp(request: object): Promise<unknown> {
    return this.postForData('/ramp/moonpay/guest/verify-otp', request);
  }

  authorizeMoonPayFundingPayment(intentId: string, attemptId: string): Promise<unknown> {
    return this.postForData(`/ramp/moonpay/funding/${segment(intentId)}/execute`, { attemptId });
  }

  getMoonPayFundingOrder(intentId: string, orderId?: string): Promise<unknown> {
    return this.getData(`/ramp/moonpay/funding/${segment(intentId)}/order`, {
      orderId: orderId || undefined,
    });
  }

  getCoinbaseEligibility(request: object): Promise<unknown> {
    return this.postForData('/ramp/coinbase/eligibility', request);
  }

  getCoinbaseQuote(request: object): Promise<unknown> {
    return this.postForData('/ramp/coinbase/quote', request);
  }

  sendCoinbasePhoneOtp(request: object): Promise<unknown> {
    return this.postForData('/ramp/coinbase/phone/send-otp', request);
  }

  verifyCoinbasePhoneOtp(request: object): Promise<unknown> {
    return this.postForData('/ramp/coinbase/phone/verify-otp', request);
  }

  async createCoinbaseHeadlessOrder(request: object): Promise<RampWidgetSession> {
    return widgetSession(await this.post('/ramp/coinbase/order', request));
  }

  getCoinbaseHeadlessOrder(orderId: string): Promise<unknown> {
    return this.getData(`/ramp/coinbase/order/${segment(orderId)}`);
  }

  confirmPayment(request: object): Promise<unknown> {
    return this.postForData('/ramp/orders/payment-confirmation', request);
  }

  getOrderStatus(orderId: string, userAccessToken?: string, provider?: string): Promise<unknown> {
    return this.getData(`/ramp/orders/${segment(orderId)}`, { provider, userAccessToken });
  }

  getOrderByPartnerId(partnerOrderId: string, provider?: string): Promise<unknown> {
    return this.getData(`/ramp/orders/by-partner/${segment(partnerOrderId)}`, { provider });
  }

  async cancelOrder(
    orderId: string,
    cancelReason?: string,
    userAccessToken?: string,
    provider?: string,
  ): Promise<unknown> {
    const body = { provider, cancelReason, userAccessToken };
    return dataOf(await this.delete(`/ramp/orders/${segment(orderId)}`, body));
  }

  private async getData(path: string, params?: Query): Promise<unknown> {
    return dataOf(await this.get(path, { params }));
  }

  private async getMember(name: string, path: string, params: Query): Promise<unknown> {
    const data = await this.getData(path, params);
    return isRecord(data) ? data[name] : undefined;
  }

  private async postForData(path: string, request: object): Promise<unknown> {
    return dataOf(await this.post(path, request));
  }
}

const dataOf = (envelope: unknown): unknown => (isRecord(envelope) ? envelope.data : undefined);

function widgetSession(envelope: unknown): RampWidgetSession {
  const { data, fundingAttempt, idempotentReplay } = isRecord(envelope) ? envelope : {};
  return {
    ...(isRecord(data) && data),
    ...(fundingAttempt != null && { fundingAttempt }),
    ...(typeof idempotentReplay === 'boolean' && { idempotentReplay }),
  };
}
