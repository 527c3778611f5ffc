import * as v from 'valibot';
import { segment } from '@/core/backendPaths';
import { isRecord } from '@/core/records';
import { anyRecord, FilledText, maybe, plainObject, validItems } from '@/core/schemas';
import { BaseService, type RequestOptions } from '../BaseService';
import { readAccepted, readAnswer } from '../readAnswer';
import {
  CoinbaseEligibilitySchema,
  CoinbaseHeadlessQuoteSchema,
  MoonPayGuestEligibilitySchema,
  MoonPaySessionSchema,
  RampConfigSchema,
  RampCountrySchema,
  RampCryptoCurrencySchema,
  RampFiatCurrencySchema,
  RampOrderSchema,
  RampPaymentMethodSchema,
  RampQuoteSchema,
  RampRegionSchema,
  type RampWidgetSession,
  RampWidgetSessionSchema,
} from './rampRecords';

interface CryptoCurrencyFilter {
  provider?: string;
  direction?: string;
  chains?: readonly string[];
  countryCode?: string;
  stateCode?: string;
  compact?: boolean;
}

/** What makes a hosted checkout. `widgetParams` are the provider's own, see `buildRampWidgetParams`. */
export interface RampWidgetRequest {
  provider: string;
  acceptedTerms?: boolean;
  quoteId?: string;
  fundingIntentId?: string;
  userAccessToken?: string;
  widgetParams?: object;
}

const MaybeToken = maybe(FilledText);
const Onboarding = plainObject({ userAccessToken: MaybeToken });
const OtpStart = plainObject({ stateToken: MaybeToken });
const OtpEnd = v.object({ accessToken: FilledText });
const Authorization = plainObject({ partnerOrderId: MaybeToken });

/** Some providers say with an empty answer that they know of no order. */
const OrderOrNothing = v.pipe(
  v.nullable(RampOrderSchema),
  v.transform((order) => order ?? {}),
);

type Query = RequestOptions['params'];
type Reader<Answer> = v.GenericSchema<unknown, Answer>;

/** Buying and selling crypto with ordinary money, through several providers. */
export class RampService extends BaseService {
  getConfig() {
    return this.ask(RampConfigSchema, '/ramp/config');
  }

  getCountries(provider?: string) {
    return this.list('countries', RampCountrySchema, '/ramp/countries', { provider });
  }

  getFiatCurrencies(provider?: string) {
    return this.list('currencies', RampFiatCurrencySchema, '/ramp/fiat-currencies', { provider });
  }

  getRegion(query: Query = {}) {
    return this.ask(RampRegionSchema, '/ramp/region', query);
  }

  getCryptoCurrencies({ chains, ...options }: CryptoCurrencyFilter = {}) {
    const query = { ...options, chains: chains?.length ? chains.join(',') : undefined };
    return this.list('currencies', RampCryptoCurrencySchema, '/ramp/crypto-currencies', query);
  }

  getPaymentMethods(query: Query = {}) {
    return this.list('paymentMethods', RampPaymentMethodSchema, '/ramp/payment-methods', query);
  }

  /** A refused amount fails with the code "RAMP_QUOTE_AMOUNT_ADJUSTED", see `getRampQuoteAmountAdjustment`. */
  getQuote(query: object) {
    return this.ask(RampQuoteSchema, '/ramp/quote', query as Query);
  }

  /** Gives a token at once when the provider knows the person already. */
  async onboard(provider: string) {
    return readData(Onboarding, await this.post('/ramp/auth/onboard', undefined, { params: { provider } }));
  }

  async sendOtp(provider: string) {
    return readData(OtpStart, await this.post('/ramp/auth/send-otp', undefined, { params: { provider } }));
  }

  verifyOtp(request: { provider: string; otp: string; stateToken: string }) {
    return this.tell(OtpEnd, '/ramp/auth/verify-otp', request);
  }

  getKycRequirement(quoteId: string, userAccessToken?: string, provider?: string) {
    return this.ask(anyRecord(), '/ramp/kyc/requirement', { provider, quoteId, userAccessToken });
  }

  getActiveOrders(userAccessToken?: string, provider?: string) {
    return this.list('orders', RampOrderSchema, '/ramp/orders/active', { provider, userAccessToken });
  }

  createOrder(request: object) {
    return this.tell(RampOrderSchema, '/ramp/orders', request);
  }

  async createWidgetUrl(request: RampWidgetRequest): Promise<RampWidgetSession> {
    return readWidgetSession(await this.post('/ramp/orders/widget-url', request));
  }

  createCoinbaseWidgetUrl(request: Omit<RampWidgetRequest, 'provider'>): Promise<RampWidgetSession> {
    return this.createWidgetUrl({ ...request, provider: 'coinbase' });
  }

  async getFundingIntentCheckout(intentId: string): Promise<RampWidgetSession> {
    return readWidgetSession(await this.get(`/ramp/funding-intents/${segment(intentId)}/checkout`));
  }

  /** Gives the attempt up, so that another checkout of the same intent may start. After a failure it still stands. */
  async abandonFundingIntentCheckout(intentId: string, attemptId: string): Promise<void> {
    readAccepted(await this.delete(`/ramp/funding-intents/${segment(intentId)}/checkout`, { attemptId }));
  }

  /** With a funding intent, the session is bound to one attempt to pay into it. */
  createMoonPaySession(request: object = {}) {
    return this.tell(MoonPaySessionSchema, '/ramp/moonpay/session', request);
  }

  getMoonPayGuestEligibility() {
    return this.ask(MoonPayGuestEligibilitySchema, '/ramp/moonpay/guest');
  }

  async sendMoonPayGuestOtp(request: { channel: 'email' | 'sms'; value: string }): Promise<void> {
    readAccepted(await this.post('/ramp/moonpay/guest/send-otp', request));
  }

  async verifyMoonPayGuestOtp(request: { channel: 'email' | 'sms'; code: string }): Promise<void> {
    readAccepted(await this.post('/ramp/moonpay/guest/verify-otp', request));
  }

  /** Lets MoonPay take the attempt's payment. Never repeat it: a lost answer may have been a yes. */
  authorizeMoonPayFundingPayment(intentId: string, attemptId: string) {
    return this.tell(Authorization, `/ramp/moonpay/funding/${segment(intentId)}/execute`, { attemptId });
  }

  getMoonPayFundingOrder(intentId: string, orderId?: string) {
    return this.ask(OrderOrNothing, `/ramp/moonpay/funding/${segment(intentId)}/order`, {
      orderId: orderId || undefined,
    });
  }

  getCoinbaseEligibility(request: object) {
    return this.tell(CoinbaseEligibilitySchema, '/ramp/coinbase/eligibility', request);
  }

  getCoinbaseQuote(request: object) {
    return this.tell(CoinbaseHeadlessQuoteSchema, '/ramp/coinbase/quote', request);
  }

  async sendCoinbasePhoneOtp(request: { phoneNumber: string }): Promise<void> {
    readAccepted(await this.post('/ramp/coinbase/phone/send-otp', request));
  }

  async verifyCoinbasePhoneOtp(request: { phoneNumber: string; code: string }): Promise<void> {
    readAccepted(await this.post('/ramp/coinbase/phone/verify-otp', request));
  }

  /** `widgetUrl` is the payment link. */
  async createCoinbaseHeadlessOrder(request: object): Promise<RampWidgetSession> {
    return readWidgetSession(await this.post('/ramp/coinbase/order', request));
  }

  getCoinbaseHeadlessOrder(orderId: string) {
    return this.ask(OrderOrNothing, `/ramp/coinbase/order/${segment(orderId)}`);
  }

  confirmPayment(request: object) {
    return this.tell(RampOrderSchema, '/ramp/orders/payment-confirmation', request);
  }

  getOrderStatus(orderId: string, userAccessToken?: string, provider?: string) {
    return this.ask(RampOrderSchema, `/ramp/orders/${segment(orderId)}`, { provider, userAccessToken });
  }

  getOrderByPartnerId(partnerOrderId: string, provider?: string) {
    return this.ask(OrderOrNothing, `/ramp/orders/by-partner/${segment(partnerOrderId)}`, { provider });
  }

  async cancelOrder(orderId: string, cancelReason?: string, userAccessToken?: string, provider?: string) {
    const body = { provider, cancelReason, userAccessToken };
    return readData(RampOrderSchema, await this.delete(`/ramp/orders/${segment(orderId)}`, body));
  }

  private async ask<Answer>(reader: Reader<Answer>, path: string, params?: Query): Promise<Answer> {
    return readData(reader, await this.get(path, { params }));
  }

  private async list<Item>(name: string, item: Reader<Item>, path: string, params: Query): Promise<Item[]> {
    const data = await this.ask(anyRecord(), path, params);
    return read(validItems(item), data[name]);
  }

  private async tell<Answer>(reader: Reader<Answer>, path: string, request: object): Promise<Answer> {
    return readData(reader, await this.post(path, request));
  }
}

const read = <Answer>(reader: Reader<Answer>, value: unknown): Answer =>
  readAnswer(reader, value, 'The payment provider sent an unreadable answer');

const readData = <Answer>(reader: Reader<Answer>, envelope: unknown): Answer =>
  read(reader, isRecord(envelope) ? envelope.data : undefined);

/** The attempt and the mark of a repeat stand beside the data. */
function readWidgetSession(envelope: unknown): RampWidgetSession {
  const { data, fundingAttempt, idempotentReplay } = isRecord(envelope) ? envelope : {};
  return read(RampWidgetSessionSchema, {
    ...(isRecord(data) && data),
    ...(fundingAttempt != null && { fundingAttempt }),
    ...(typeof idempotentReplay === 'boolean' && { idempotentReplay }),
  });
}
