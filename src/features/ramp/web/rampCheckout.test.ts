import { openLink, openPageOverApp } from '@/platform/links';
import { createRampCheckout, OPENED, type RampCheckoutState } from './rampCheckout';
import { parseMessage } from './rampMessages';
import type { RampWebViewPayload } from './rampWebViewPayload';

jest.mock('@/platform/links', () => ({ openLink: jest.fn(), openPageOverApp: jest.fn() }));
const opened = [jest.mocked(openLink), jest.mocked(openPageOverApp)];

const PAGE = 'https://sell.example';
const BACK = 'https://nuvra.example/ramp/return';
const top = { isTopFrame: true, navigationType: 'other' };
const inner = { isTopFrame: false, navigationType: 'other' };

function open(options: Partial<RampWebViewPayload> = {}) {
  const told: unknown[][] = [];
  const tell =
    (name: string) =>
    (...values: unknown[]) =>
      void told.push([name, ...values]);
  let state: RampCheckoutState = OPENED;
  const checkout = createRampCheckout(
    {
      widgetUrl: `${PAGE}/checkout`,
      onOrderCreated: tell('created'),
      onOrderCompleted: tell('completed'),
      onClose: tell('close'),
      onError: tell('error'),
      onReturned: tell('returned'),
      ...options,
    },
    (change) => {
      state = { ...state, ...change };
    },
  );
  const post = (message: unknown, sourceUrl = PAGE) =>
    checkout.hear({ data: typeof message === 'string' ? message : JSON.stringify(message), sourceUrl });
  return { ...checkout, post, told, state: () => state };
}

beforeEach(() => jest.useFakeTimers());
afterEach(() => {
  for (const link of opened) link.mockClear();
  jest.useRealTimers();
});

test.each<[string, unknown, unknown[][]]>([
  ['not JSON', 'hello', []],
  ['null', 'null', []],
  ['no record', '7', []],
  ['an unknown event without an order', { event: 'OPENED' }, []],
  ['Transak’s order', { eventName: 'TRANSAK_ORDER_CREATED', data: { id: 7 } }, [['created', '7']]],
  [
    'a status of MoonPay',
    { eventName: 'x', data: { status: 'waitingPayment', id: 'm1' } },
    [['created', 'm1']],
  ],
  [
    'created and completed at once',
    { event: 'ORDER_CREATED', data: { status: 'COMPLETED', id: 'a' } },
    [['created', 'a']],
  ],
  ['completed', { type: 'onramp_widget_tx_completed', orderId: 'o1' }, [['completed', 'o1']]],
  ['a status alone', { data: { orderStatus: 'completed' } }, [['completed', 'own-1']]],
  [
    'an error',
    { event: 'ONRAMP_API.COMMIT_ERROR', data: { errorMessage: 'Declined' } },
    [['error', 'Declined']],
  ],
  ['an error without words', { event: 'onramp_api.load_error' }, [['error', 'Ramp checkout failed']]],
  [
    'an error that is no text',
    { event: 'ONRAMP_API.POLLING_ERROR', errorMessage: { code: 3 } },
    [['error', 'Ramp checkout failed']],
  ],
  ['an event that is no text', { event: { name: 'x' }, status: ['COMPLETED'], id: 'a' }, []],
  ['the end', { event: 'ONRAMP_API.CANCEL' }, [['close']]],
])('understands %s', (_name, message, expected) => {
  const { post, told } = open({ partnerOrderId: 'own-1' });
  post(message);
  expect(told).toEqual(expected);
});

it('reports each outcome once, however often the page repeats itself', () => {
  const { post, told, state } = open({ partnerOrderId: 'own-1' });
  for (const event of ['ONRAMP_API.COMMIT_SUCCESS', 'ONRAMP_API.POLLING_START']) {
    post({ event });
    post({ event });
  }
  post({ event: 'ONRAMP_API.POLLING_SUCCESS' });
  post({ event: 'ONRAMP_API.POLLING_SUCCESS' });
  expect(told).toEqual([
    ['created', 'own-1'],
    ['completed', 'own-1'],
  ]);
  // Starting the page again could pay twice.
  expect(state().isCommitted).toBe(true);
});

it('does not know any order that nobody has named', () => {
  const { post, told } = open();
  post({ status: 'COMPLETED' });
  expect(told).toEqual([]);
});

it('never loads the return address, and takes reaching it as an order, not as a success', () => {
  const { isAllowed, noteAddress, post, told, state } = open({
    trustedRedirectUrl: BACK,
    partnerOrderId: 'own-1',
  });
  post({ event: 'ONRAMP_API.LOAD_SUCCESS' });
  expect(isAllowed('https://bank.example/', top)).toBe(true);
  expect(isAllowed(`${BACK}?status=completed&orderId=o1#x`, top)).toBe(false);
  noteAddress(`${BACK}?status=completed&orderId=o1`);
  post({ event: 'ORDER_COMPLETED', data: { id: 'o1' } });
  expect(told).toEqual([['created', 'o1'], ['returned']]);
  expect(state().isLoading).toBe(false);
});

it('opens what belongs to other apps outside the page', () => {
  const { isAllowed } = open();
  expect(isAllowed('https://accounts.google.com/signin', top)).toBe(false);
  expect(isAllowed('https://pay.google.com/button', inner)).toBe(true);
  expect(isAllowed('https://pay.google.com/pay', { isTopFrame: false, navigationType: 'click' })).toBe(false);
  expect(isAllowed('https://notaccounts.google.com.example/', top)).toBe(true);
  expect(isAllowed('tel:+1415', inner)).toBe(false);
  expect(openPageOverApp).toHaveBeenCalledTimes(2);
  expect(openLink).toHaveBeenCalledWith('tel:+1415');
});

it('holds a locked page to its origin, and hears nobody else', () => {
  const { isAllowed, post, told } = open({ trustedWidgetOrigin: PAGE, partnerOrderId: 'own-1' });
  expect(isAllowed(`${PAGE}/next`, top)).toBe(true);
  expect(isAllowed('https://evil.example/', top)).toBe(false);
  expect(isAllowed('https://bank.example/', inner)).toBe(true);
  expect(isAllowed('about:srcdoc', inner)).toBe(true);
  expect(isAllowed('http://bank.example/', inner)).toBe(false);
  expect(isAllowed('https://accounts.google.com/signin', top)).toBe(false);
  expect(openPageOverApp).toHaveBeenCalledTimes(1);
  post({ event: 'ORDER_CREATED' }, 'https://evil.example');
  post({ event: 'ORDER_CREATED' }, '');
  expect(told).toEqual([]);
  post({ event: 'ORDER_CREATED' });
  expect(told).toEqual([['created', 'own-1']]);
});

describe('a sale', () => {
  const request = {
    depositWallet: '0xabc',
    cryptoCurrency: { code: 'usdc_base', networkCode: 'base', contractAddress: '0xusdc' },
    cryptoCurrencyAmount: '25.100000',
    id: 'sale-1',
    quoteCurrencyAmount: '23.5 EUR',
  };
  const deposit = {
    depositWalletAddress: '0xabc',
    cryptoAmountExact: '25.100000',
    cryptoAmount: 25.1,
    cryptoCurrency: 'usdc_base',
    network: 'base',
    contractAddress: '0xusdc',
    transactionId: 'sale-1',
    fiatAmount: 23.5,
  };

  it('hands a deposit off once, also when the page asks by message and by address', async () => {
    const onSellDepositRequested = jest.fn(async () => undefined);
    const { post, isAllowed, told, state } = open({ onSellDepositRequested, trustedRedirectUrl: BACK });
    post({ data: { properties: request } });
    expect(state().isSubmittingDeposit).toBe(true);
    post({ data: request });
    const query = 'transactionId=sale-1&depositWalletAddress=0xabc&baseCurrencyAmount=25.100000';
    expect(isAllowed(`${BACK}?${query}`, top)).toBe(false);
    await Promise.resolve();
    expect(onSellDepositRequested).toHaveBeenCalledTimes(1);
    expect(onSellDepositRequested).toHaveBeenCalledWith(expect.objectContaining(deposit));
    expect(told).toEqual([]);
    await jest.runAllTimersAsync();
    expect(state().isSubmittingDeposit).toBe(false);
  });

  it('never hands the same deposit off again after a failure', async () => {
    const onSellDepositRequested = jest.fn(async () => Promise.reject(new Error('No USDC was sent.')));
    const { post, told, state } = open({ onSellDepositRequested });
    post({ data: request });
    await jest.runAllTimersAsync();
    post({ data: request });
    await jest.runAllTimersAsync();
    expect(onSellDepositRequested).toHaveBeenCalledTimes(1);
    expect(told).toEqual([['error', 'No USDC was sent.']]);
    expect(state()).toMatchObject({ error: 'No USDC was sent.', isCommitted: true });
  });

  it('reads a deposit from an address only where nothing better is agreed', () => {
    const url = `${PAGE}/x?depositWalletAddress=0xabc`;
    const onSellDepositRequested = jest.fn(async () => undefined);
    open({ onSellDepositRequested, trustedWidgetOrigin: PAGE }).noteAddress(url);
    open({ onSellDepositRequested, trustedRedirectUrl: BACK }).noteAddress(url);
    expect(onSellDepositRequested).not.toHaveBeenCalled();
    open({ onSellDepositRequested }).noteAddress(url);
    expect(onSellDepositRequested).toHaveBeenCalledTimes(1);
    // A page that only buys may use the same words.
    expect(parseMessage(JSON.stringify(request))?.sellDeposit).toMatchObject(deposit);
  });
});

it('says that a page is missing only while it has not loaded', () => {
  const { beginLoad, endLoad, stop, state } = open();
  beginLoad();
  jest.advanceTimersByTime(59_000);
  beginLoad();
  jest.advanceTimersByTime(59_000);
  expect(state().isMissing).toBe(false);
  jest.advanceTimersByTime(1000);
  expect(state().isMissing).toBe(true);
  endLoad();
  expect(state()).toMatchObject({ isMissing: false, isLoading: false });
  beginLoad();
  stop();
  jest.advanceTimersByTime(100_000);
  expect(state().isMissing).toBe(false);
});
