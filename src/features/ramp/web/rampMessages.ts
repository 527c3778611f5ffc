import { parseJson, type UnknownRecord } from '@/core/records';
import type { SellDepositPayload } from './rampWebViewPayload';

/** What a provider's page posted. Each provider names the fields in its own way. */
export interface RampWebViewMessage {
  event?: string;
  status?: string;
  orderId?: string;
  errorMessage?: string;
  sellDeposit?: SellDepositPayload;
}

/** Null for what is not JSON. Any other value gives a message, if only an empty one. */
export function parseMessage(data: string): RampWebViewMessage | null {
  const value = parseJson(data);
  if (value === undefined || value === null) return null;
  const top = recordOf(value) ?? {};
  const body = recordOf(top.data) ?? top;
  return {
    event:
      firstGiven(top, ['event', 'eventName', 'type']) ?? firstGiven(body, ['event', 'eventName', 'type']),
    status: firstGiven(body, ['status', 'orderStatus', 'transactionStatus']),
    orderId: firstGiven(body, ['orderId', 'id', 'transactionId', 'partnerOrderId', 'externalTransactionId']),
    errorMessage: firstGiven(body, ['errorMessage', 'error', 'message', 'errorCode']),
    sellDeposit: parseSellDepositPayload(recordOf(body.properties) ?? body),
  };
}

/** A provider's request for a crypto deposit. Without an address to send to there is none. */
export function parseSellDepositPayload(record: UnknownRecord): SellDepositPayload | undefined {
  const text = (...names: string[]) => firstText(names.map((name) => record[name]));
  const number = (...names: string[]) => firstNumber(names.map((name) => record[name]));
  const depositWalletAddress = text('depositWalletAddress', 'depositWallet', 'walletAddressForDeposit');
  if (!depositWalletAddress) return undefined;
  const currency = recordOf(record.cryptoCurrency) ?? {};
  return {
    depositWalletAddress,
    depositWalletAddressTag: text('depositWalletAddressTag', 'walletAddressTag'),
    cryptoAmountExact: text('cryptoCurrencyAmount', 'baseCurrencyAmount'),
    cryptoAmount: number('cryptoCurrencyAmount', 'baseCurrencyAmount'),
    cryptoCurrency: firstText([currency.code]) ?? text('cryptoCurrency', 'baseCurrencyCode', 'baseCurrency'),
    network: firstText([currency.networkCode]),
    contractAddress: firstText([currency.contractAddress]),
    transactionId: text('transactionId', 'id'),
    externalTransactionId: text('externalTransactionId', 'partnerOrderId'),
    fiatCurrency: text('fiatCurrency', 'quoteCurrencyCode', 'quoteCurrency'),
    fiatAmount: number('fiatCurrencyAmount', 'quoteCurrencyAmount'),
  };
}

/** The same from an address that the page went to. */
export function parseSellDepositUrl(url: string): SellDepositPayload | undefined {
  const parsed = URL.parse(url);
  return parsed ? parseSellDepositPayload(Object.fromEntries(parsed.searchParams)) : undefined;
}

const recordOf = (value: unknown): UnknownRecord | undefined =>
  typeof value === 'object' && value !== null ? (value as UnknownRecord) : undefined;

/** The first field that says anything, as text. A page may put an object where a text belongs: that says nothing. */
export function firstGiven(record: UnknownRecord, names: readonly string[]): string | undefined {
  const value = names.map((name) => record[name]).find(Boolean);
  return value === undefined || typeof value === 'object' ? undefined : String(value);
}

function firstText(values: readonly unknown[]): string | undefined {
  const value = values.find((one) => (typeof one === 'string' && one.trim() !== '') || Number.isFinite(one));
  return value === undefined ? undefined : String(value);
}

function firstNumber(values: readonly unknown[]): number | undefined {
  return values.map((value) => Number.parseFloat(String(value))).find(Number.isFinite);
}
