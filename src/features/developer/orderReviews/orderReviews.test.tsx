import { part } from '@test/inputAction';
import { renderApp } from '@test/renderApp';
import { cleanup } from '@testing-library/react';
import { Hip4BuyInputActionReview } from '@/features/hip4/trade/Hip4BuyInputActionModal';
import { getHip4TradeAction } from '@/features/hip4/trade/tradeAction';
import type { Hip4BuySheetState } from '@/features/hip4/trade/useHip4BuySheet';
import { getBuyFooter } from '@/features/trade/buy/review/buyFooter';
import { reviewBuy } from '@/features/trade/buy/review/buyRows';
import { PredictionBuyInputActionReview } from '@/features/trade/buy/review/PredictionBuyInputActionReview';
import type { PredictionBuy } from '@/features/trade/buy/usePredictionBuySheet';
import { hip4Purchase } from '@/features/trade/hip4Buy.fixture';
import { PredictionSellInputActionReview } from '@/features/trade/sell/PredictionSellInputActionModal';
import { createBuyReviewFixture } from './buyReview.fixture';
import { createHip4ReviewFixture } from './hip4Review.fixture';
import { createPolymarketPreparationFixture } from './polymarketPreparation.fixture';
import { createSellReviewFixture } from './sellReview.fixture';

const EVENT = 'Will it snow in Oslo?';
const colors = { primary: 'green', down: 'red' };
const stay = async () => undefined;

test('each review is drawn without a market or an account, ready to slide', async () => {
  const outcome = { label: 'Yes', probability: 0.5, price: 2, tokenId: 'preview-yes' };
  for (const [review, footer, row] of [
    [
      <PredictionBuyInputActionReview
        key="buy"
        preview
        eventTitle={EVENT}
        outcome={outcome}
        side="YES"
        tokenId="preview-yes"
        buy={createBuyReviewFixture()}
      />,
      'Yes. ≈20 shares at 50¢',
      'Preview account$100.00 available',
    ],
    [
      <PredictionSellInputActionReview
        key="sell"
        eventTitle={EVENT}
        outcomeLabel="Yes"
        tokenId="preview-yes"
        curPrice={0.5}
        sharesOwned={20}
        predictionAccountId="mpc"
        sell={createSellReviewFixture()}
      />,
      'Slide to sell',
      'AccountPreview account',
    ],
    [
      <Hip4BuyInputActionReview key="hip4" preview {...hip4Purchase} buy={createHip4ReviewFixture()} />,
      'Yes. 20 shares at 50¢',
      'Cash on Hyperliquid$100.00 available',
    ],
  ] as const) {
    const { baseElement } = await renderApp(review);
    expect(part('submit')).toHaveTextContent(footer);
    expect(part('submit')).not.toHaveAttribute('aria-disabled', 'true');
    expect(baseElement).toHaveTextContent(row);
    cleanup();
  }
});

// What a sandbox hardly comes to, or only for a moment.
test.each<[Partial<PredictionBuy>, string]>([
  [{ isBelowMinSize: true, isPlacingOrder: true }, 'Minimum 5 shares'],
  [{ oneClickProcessing: true }, 'Buying…'],
  [{ oneClickProcessing: true, oneClickStatus: 'manual_review' }, 'Purchase needs support'],
  [{ isBalanceShort: true, userBalance: 4 }, 'Not enough cash · $4.00 available'],
  [{ isBalanceShort: true, userBalance: undefined }, 'Not enough cash'],
  [{ buyMode: 'limit', orderPrice: 0 }, 'Enter a limit price'],
  [{ totalCost: 0 }, 'Enter an amount'],
])('a buy with %j says "%s"', (changes, title) => {
  const actions = { submit: stay, edit: stay, close: stay, topUp: stay };
  expect(getBuyFooter(createBuyReviewFixture(changes), actions, colors).title).toBe(title);
});

test.each<[Partial<Hip4BuySheetState>, string]>([
  [{ isOutcomeUnknown: true, isPlacingOrder: true }, 'Checking your order…'],
  [{ isPlacingOrder: true, placedAction: 'sell' }, 'Selling…'],
  [{ isBelowMinSize: true, minAmountForOrder: 1.2 }, 'Minimum $1.20 at this price'],
  [{ tradeAction: 'sell', isInsufficientBalance: true }, 'You don’t own that many shares'],
  [{ tradeAction: 'sell', amount: 0 }, 'Enter shares to sell'],
  [{ buyMode: 'limit', submitPrice: 0 }, 'Enter a limit price'],
])('a trade on Hyperliquid with %j says "%s"', (changes, title) => {
  const action = getHip4TradeAction(createHip4ReviewFixture(changes), { edit: stay, fund: stay }, colors);
  expect(action.title).toBe(title);
});

test('a prepared purchase is reviewed with its own shares and fees', () => {
  const review = (isFunded: boolean) =>
    reviewBuy(
      createBuyReviewFixture({
        oneClickEligible: true,
        hasExecutableUnifiedQuote: true,
        oneClickQuote: createPolymarketPreparationFixture(10, 'NO', isFunded),
      }),
    );
  expect(review(false).summary).toContain('≈$25.00');
  expect(review(false).rows.map(({ value }) => value)).toEqual(['$10.10', '$0.10', 'Up to 42¢ / share']);
  // What is lost on the way from the other pocket is part of the total.
  expect(review(true).rows[0]?.value).toBe('$10.30');
});
