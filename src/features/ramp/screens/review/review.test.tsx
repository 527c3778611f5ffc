import { slide } from '@test/slide';
import { fireEvent, screen, waitFor } from '@testing-library/react';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { renderSettled } from '@/ui/controls/renderSettled';
import type { BuyFlowReview } from '../../buy/buyFlowTypes';
import type { RampQuote } from '../../quotes/rampQuote';
import { RampQuoteReview } from '../RampQuoteReview';
import { formatQuoteAmount, formatQuoteRate } from './quoteTexts';

const METRICS = {
  frame: { x: 0, y: 0, width: 360, height: 740 },
  insets: { top: 24, right: 0, bottom: 16, left: 0 },
};

const usd = (amount: string) => ({ amount, currency: 'USD' });

const quoteWithFee = (fee: string): RampQuote => ({
  provider: 'transak',
  quoteId: 'q1',
  fiatCurrency: 'USD',
  fiatAmount: 50,
  breakdown: {
    pay: usd('50'),
    receive: { amount: '48.5', currency: 'USDC_SOL' },
    fees: [{ type: 'provider', label: 'Processing fee', amount: usd(fee) }],
    totalFees: usd(fee),
    estimated: true,
    feeDisclosure: 'complete',
  },
});

async function show({ fee = '1.5', secondsLeft = 50 } = {}) {
  const [onConfirm, onRefresh] = [jest.fn(async () => undefined), jest.fn()];
  const review: BuyFlowReview = {
    quote: quoteWithFee(fee),
    fingerprint: '',
    partnerOrderId: 'buy-1',
    provider: 'transak',
    network: 'solana',
    paymentMethodName: 'Visa',
    expiresAt: new Date(Date.now() + secondsLeft * 1000).toISOString(),
  };
  await renderSettled(
    <SafeAreaProvider initialMetrics={METRICS}>
      <RampQuoteReview
        review={review}
        destination={{ title: 'To your Cash' }}
        onBack={jest.fn()}
        onRefresh={onRefresh}
        isRefreshing={false}
        onConfirm={onConfirm}
      />
    </SafeAreaProvider>,
  );
  return { onConfirm, onRefresh };
}

test('an offer tells what is paid, what arrives and its fees, and is confirmed by a slide', async () => {
  const { onConfirm } = await show();
  expect(screen.getByTestId('ramp.review.pay')).toHaveTextContent('$50.00');
  expect(screen.getByTestId('ramp.review.receive')).toHaveTextContent('48.5 USDC');
  const fees = screen.getByTestId('ramp.buy.fees-toggle');
  expect(fees).toHaveTextContent('$1.50');
  expect(screen.queryByText('Processing fee')).toBeNull();
  fireEvent.click(fees);
  expect(screen.getByText('Processing fee')).toBeInTheDocument();
  slide(screen.getByTestId('ramp.review.confirm'));
  await waitFor(() => expect(onConfirm).toHaveBeenCalledTimes(1));
});

test('fees of a quarter can’t be confirmed', async () => {
  const { onConfirm } = await show({ fee: '12.5' });
  expect(screen.getByTestId('ramp.review.issue')).toHaveTextContent('The fees are too high');
  slide(screen.getByTestId('ramp.review.confirm'));
  expect(onConfirm).not.toHaveBeenCalled();
});

test('an offer that is about to expire can only be renewed', async () => {
  const { onConfirm, onRefresh } = await show({ secondsLeft: 9 });
  expect(screen.queryByTestId('ramp.review.confirm')).toBeNull();
  fireEvent.click(screen.getByTestId('ramp.review.renew'));
  expect(onRefresh).toHaveBeenCalledTimes(1);
  expect(onConfirm).not.toHaveBeenCalled();
});

test.each([
  [{ amount: '1.5', currency: 'usd' }, 'USD', '$1.50'],
  [{ amount: '1.5', currency: 'EUR' }, 'EUR', 'EUR 1.50'],
  [{ amount: '0.123456789', currency: 'USDC_SOL' }, 'USD', '0.12345679 USDC'],
  [{ amount: 'some', currency: 'SOL' }, 'USD', 'some SOL'],
  [{ amount: '', currency: 'SOL' }, 'USD', '0 SOL'],
])('%j of a %s quote reads %s', (money, fiatCurrency, text) => {
  expect(formatQuoteAmount(money, { fiatCurrency }, 'en').replace(/\s/g, ' ')).toBe(text);
});

test('a rate below a cent keeps its digits', () => {
  const rate = { base: { amount: '1', currency: 'BONK' }, quote: usd('0.0000123') };
  expect(formatQuoteRate(rate, { fiatCurrency: 'USD' }, 'en')).toMatch(/^1 BONK = .*0\.0000123$/);
});
