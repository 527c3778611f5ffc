import { buyDraft, buyDraftedCombo } from '../unanswered/assistant.fixture';
import { betFrom, betOnRound, findRoundMarket, firstPrediction, sellBet } from '../unanswered/bets.fixture';
import { cancelExchangeOrder, cancelOrder } from '../unanswered/cancelling.fixture';
import { cardPayment } from '../unanswered/cardPayments.fixture';
import {
  claimBonus,
  claimCashback,
  claimCommission,
  collectWinnings,
} from '../unanswered/collecting.fixture';
import { buyCombo, sellCombo } from '../unanswered/combos.fixture';
import { buyOutcome, orderOutcome } from '../unanswered/exchange.fixture';
import { ARRIVES_LATE_MS, buy, inVersion2, sell } from '../unanswered/orders.fixture';
import { payout, payoutDelivery } from '../unanswered/payouts.fixture';
import { cashSend, tokenSend, withoutSponsor } from '../unanswered/sends.fixture';
import { turnTradingOn } from '../unanswered/settingUp.fixture';
import {
  accountTransfer,
  conversion,
  depositFrom,
  innerDeposit,
  oldSafeMove,
  strayUsdcMove,
  venueToVenue,
  withdrawal,
} from '../unanswered/transfers.fixture';
import { outOf } from './pockets';
import type { StormJourney } from './stormJourney';

const dollars = (amount: number) => amount * 1_000_000;

const purchase: StormJourney = { ...buy('managed'), amount: dollars(10) };
const sale: StormJourney = { ...sell('managed'), amount: 20 };
const linkedPurchase: StormJourney = { ...buy('linked'), amount: dollars(10) };
const assistantPurchase: StormJourney = { ...buyDraft('managed'), amount: dollars(10) };
const roundBet: StormJourney = { ...betOnRound, amount: dollars(10) };
const exchangePurchase: StormJourney = { ...buyOutcome, amount: dollars(10) };
const payoutPreparation: StormJourney = {
  ...payout,
  // "Confirm to go on" asks for the signature again: nothing has left.
  says: { ...payout.says, unknown: /Preparing your cash/ },
  amount: dollars(30),
  isOnce: true,
};

/** Every way in which the app moves money. Words after `npm run storm --` choose from these names. */
export const JOURNEYS: Readonly<Record<string, StormJourney>> = {
  // Orders. What is sold counts in shares.
  purchase,
  'purchase out of both places': outOf({ polymarket: 4, hyperliquid: 60 }, purchase),
  'purchase out of the exchange': outOf({ polymarket: 0, hyperliquid: 60 }, purchase),
  'limit purchase': { ...buy('managed', 'suggested'), amount: dollars(10) },
  sale,
  'limit sale': { ...sell('managed', 'limit'), amount: 20 },
  'linked purchase': linkedPurchase,
  'linked limit purchase': { ...buy('linked', 'suggested'), amount: dollars(10) },
  'linked sale': { ...sell('linked'), amount: 20 },
  'linked limit sale': { ...sell('linked', 'limit'), amount: 20 },
  'exchange purchase': exchangePurchase,
  'exchange purchase out of both places': outOf({ polymarket: 60, hyperliquid: 4 }, exchangePurchase),
  'exchange purchase out of Polymarket': outOf({ polymarket: 60, hyperliquid: 0 }, exchangePurchase),
  'exchange limit purchase': {
    ...orderOutcome({ action: 'buy', initialOrderType: 'limit' }, '10'),
    amount: dollars(10),
  },
  'exchange sale': { ...orderOutcome({ action: 'sell' }, '40'), amount: 40 },
  'exchange limit sale': {
    ...orderOutcome({ action: 'sell', initialOrderType: 'limit' }, '40'),
    amount: 40,
  },
  'round bet': roundBet,
  'linked round bet': { ...betFrom('linked'), amount: dollars(10) },
  'round sale': { ...sellBet(), amount: 20, isOnce: true },
  combo: { ...buyCombo(), amount: dollars(10) },
  'linked combo': { ...buyCombo('linked'), amount: dollars(10) },
  'combo sale': { ...sellCombo, amount: dollars(20), isOnce: true },
  'assistant purchase': assistantPurchase,
  'linked assistant purchase': { ...buyDraft('linked'), amount: dollars(10) },
  'assistant combo': { ...buyDraftedCombo, amount: dollars(5) },
  'first prediction': { ...firstPrediction, amount: 1, isOnce: true },
  // Before the account is set up, and before the venue knows of what was bought a moment ago.
  'first purchase': { ...purchase, options: { ready: false } },
  'sale of new shares': { ...sell('managed', 'market', ARRIVES_LATE_MS), amount: 20 },
  'linked sale of new shares': { ...sell('linked', 'market', ARRIVES_LATE_MS), amount: 20 },
  'round sale of new shares': { ...sellBet(ARRIVES_LATE_MS), amount: 20, isOnce: true },
  // The venue moves its markets over to another version, whose orders are signed for another exchange.
  'purchase in version 2': inVersion2(purchase),
  'sale in version 2': inVersion2(sale),
  'linked purchase in version 2': inVersion2(linkedPurchase),
  'assistant purchase in version 2': inVersion2(assistantPurchase),
  'round bet in version 2': inVersion2(roundBet, findRoundMarket),

  // Orders that are taken back.
  cancellation: { ...cancelOrder('managed'), amount: 1, isOnce: true, isSilent: true },
  'linked cancellation': { ...cancelOrder('linked'), amount: 1, isOnce: true, isSilent: true },
  'exchange cancellation': { ...cancelExchangeOrder, amount: 1, isOnce: true, isSilent: true },

  // What comes to the person.
  collection: { ...collectWinnings(), amount: dollars(12.4), isOnce: true },
  'Safe collection': { ...collectWinnings('safe'), amount: dollars(12.4), isOnce: true },
  'bonus claim': { ...claimBonus, amount: dollars(5), isOnce: true },
  'cashback claim': { ...claimCashback, amount: dollars(25), isOnce: true },
  'commission claim': { ...claimCommission, amount: 17, isOnce: true },

  // Sends to somebody else.
  'cash send': { ...cashSend, amount: dollars(25) },
  'send on Base': { ...tokenSend('base', 'USDC', '25'), amount: dollars(25) },
  'unsponsored send on Base': {
    ...withoutSponsor(tokenSend('base', 'USDC', '25')),
    amount: dollars(25),
  },
  'send on Polygon': { ...tokenSend('polygon', 'USDC.e', '5'), amount: dollars(5) },
  'send of BNB': { ...tokenSend('bsc', 'BNB', '0.01'), amount: 1e16 },
  'send on Solana': { ...tokenSend('solana', 'USDC', '25'), amount: dollars(25) },
  'send of SOL': { ...tokenSend('solana', 'SOL', '0.1'), amount: 1e8 },

  // Crypto for ordinary money. It counts in payments.
  'card payment': { ...cardPayment('onramp:instant_bank_transfer'), amount: 1 },
  'Coinbase payment': { ...cardPayment('coinbase:guest_checkout_google_pay'), amount: 1 },
  'MoonPay payment': { ...cardPayment('moonpay:credit_debit_card'), amount: 1 },

  // Between the person's own places.
  withdrawal: { ...withdrawal('polymarket', '25'), amount: dollars(25) },
  'exchange withdrawal': { ...withdrawal('hyperliquid', '8'), amount: dollars(8) },
  'exchange withdrawal after trading': outOf(
    { polymarket: 60, hyperliquid: 80, hasTraded: true },
    { ...withdrawal('hyperliquid', '25'), amount: dollars(25) },
  ),
  deposit: { ...depositFrom('base'), amount: dollars(25) },
  'Solana deposit': { ...depositFrom('solana'), amount: dollars(25) },
  'exchange deposit': { ...venueToVenue('polymarket', '25'), amount: dollars(25) },
  'deposit from the exchange': { ...venueToVenue('hyperliquid', '8'), amount: dollars(8) },
  'inner exchange deposit': { ...innerDeposit, amount: 24, isOnce: true },
  conversion: { ...conversion('25'), amount: dollars(25) },
  'Polygon conversion': { ...conversion('5', 'polygon'), amount: dollars(5) },
  'Solana conversion': { ...conversion('25', 'solana'), amount: dollars(25) },
  'payout preparation': payoutPreparation,
  'payout preparation out of both places': outOf({ polymarket: 20, hyperliquid: 40 }, payoutPreparation),
  'payout preparation out of the exchange': outOf(
    { polymarket: 0, hyperliquid: 60, hasTraded: true },
    payoutPreparation,
  ),
  payout: { ...payoutDelivery, amount: dollars(30), isOnce: true },
  'account transfer': { ...accountTransfer('linked'), amount: dollars(5) },
  'transfer to a linked account': { ...accountTransfer('managed'), amount: dollars(5) },
  'old Safe move': { ...oldSafeMove, amount: 1, isOnce: true },
  'plain USDC move': { ...strayUsdcMove, amount: dollars(12), isOnce: true },

  // Before the first trade. Nothing moves.
  'turning trading on': { ...turnTradingOn({ isAgreeing: true }), amount: 1, isOnce: true },
};
