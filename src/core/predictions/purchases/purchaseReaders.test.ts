/*
 * Exercises both purchase readers with sound Polymarket and Hyperliquid records, from which the
 * refused cases are derived by spreading in a change. The fixtures agree with one another on order
 * hash, token, cloid, owner and nonces, so changing one of these breaks a link that the reader
 * checks. Accepted preparations must come back as the same object, while a status may have long
 * amounts cut and a null result dropped. Refusals are compared with one shared error shape.
 */
import { parsePredictionPurchasePreparation, parsePredictionPurchaseStatus } from './purchaseReaders';

const hash = `0x${'ab'.repeat(32)}`;
const owner = `0x${'12'.repeat(20)}`;
const cloid = `0x${'cd'.repeat(16)}`;
const dates = { expiresAt: '2026-03-02T12:01:00Z', executionExpiresAt: '2026-03-02T12:01:00Z' };

/**
 * The amounts fit together: 1 dollar at the limit of 0.42 buys about 2.38 shares, and 2.5 expected
 * shares stand for an average price of 0.40.
 */
const polymarketTerms = {
  platform: 'polymarket',
  marketId: '512001',
  outcome: 'YES',
  outcomeTokenId: '1234567890',
  outcomeLabel: 'Yes',
  requestedNotionalUsd: '1',
  expectedShares: '2.5',
  maximumPrice: '0.42',
  venueFeeReserveUsd: '0.10',
  estimatedVenueFeeUsd: null,
  feeBasis: 'published_curve',
  target: { kind: 'polymarket_fak', orderHash: hash, collateralUsd: '1', sharesAtLimit: '2.38' },
  funding: null,
};

/**
 * Hash and token repeat those of the terms, and FAK goes with the target kind polymarket_fak. The
 * price of 0.42 appears here scaled by 10^18. With signature type 3 the signed token sits in
 * message.contents, not in message itself.
 */
const polymarketOrder = {
  authorizationId: 'target',
  kind: 'polymarket_target_order',
  preparationId: 'preparation-1',
  display: {},
  typedData: {
    primaryType: 'TypedDataSign',
    message: { contents: { signatureType: 3, tokenId: '1234567890' } },
  },
  orderData: { tokenId: '1234567890', signatureType: 3, maker: owner },
  orderType: 'FAK',
  orderHash: hash,
  pricePerShareWei: '420000000000000000',
};

const preparation = {
  version: 'prediction-purchase-preparation-v1',
  purchaseId: 'purchase-0001',
  preparationId: 'preparation-1',
  ...dates,
  terms: polymarketTerms,
  authorizations: [polymarketOrder],
};

/**
 * Token and label are unset because the spread would otherwise carry over the Polymarket values;
 * the reader asks for them on Polymarket only.
 */
const hip4Terms = {
  ...polymarketTerms,
  platform: 'hyperliquid',
  outcomeTokenId: undefined,
  outcomeLabel: undefined,
  feeBasis: 'currently_fee_free',
  target: { kind: 'hip4_ioc', cloid, shares: '2' },
};
/**
 * Two links start here: c must be the cloid of the target, and nonce 100 is the base from which
 * the set-up nonces are counted.
 */
const hip4Order = {
  authorizationId: 'target',
  kind: 'hip4_target_order',
  preparationId: 'preparation-1',
  display: {},
  action: {
    network: 'mainnet',
    purpose: 'prediction_execution',
    action: { orders: [{ c: cloid }] },
    ownerAddress: owner,
    intentId: 'preparation-1',
    nonce: 100,
  },
};
/**
 * Owner and preparation id repeat the order's ownerAddress and intentId, since the reader compares
 * both pairs. The step doubles as authorization id, which keeps the ids distinct.
 */
const setupStep = (step: string, nonce: number, primaryType: string) => ({
  authorizationId: step,
  kind: 'hip4_account_setup',
  preparationId: 'preparation-1',
  display: {},
  step,
  nonce,
  ownerAddress: owner,
  action: {},
  typedData: { primaryType: `HyperliquidTransaction:${primaryType}` },
});
/**
 * The nonces are 100 + 1, 100 + 2 and 100 + 3, a fixed distance for each step.
 */
const setup = [
  setupStep('approve_agent', 101, 'ApproveAgent'),
  setupStep('unified_account', 102, 'UserSetAbstraction'),
  setupStep('approve_builder_fee', 103, 'ApproveBuilderFee'),
];
/**
 * Set-up stands before the order here, so the reader has to find the order before it can judge the
 * steps.
 */
const hip4Preparation = {
  ...preparation,
  terms: hip4Terms,
  authorizations: [...setup, hip4Order],
};

/**
 * The debit is the credit plus the costs: 1 + 0.03 + 0 = 1.03.
 */
const funding = {
  sourcePocket: 'hyperliquid_owner_usdc',
  targetPocket: 'polymarket_managed_pusd',
  debitUsd: '1.03',
  minimumCreditUsd: '1',
  explicitFeesUsd: '0.03',
  impactUsd: '0',
};
/**
 * The second authorization that a funded Polymarket purchase needs beside its target order.
 */
const source = {
  authorizationId: 'source',
  kind: 'hip4_send_asset',
  preparationId: 'preparation-1',
  display: {},
  action: { typedData: {} },
};

/**
 * The budget equals the 1 dollar stake plus the 0.10 fee reserve of the terms, so a reserve of
 * 0.11 is enough to exceed it.
 */
const sponsorship = {
  kind: 'first_prediction',
  userPaymentUsd: '0',
  grantOperationId: 'grant-0001',
  budgetUsd: '1.10',
};
/**
 * Merges one level deep: a changed target or funding must be given whole, and the authorizations
 * stay as they were.
 */
const withTerms = (change: object) => ({ ...preparation, terms: { ...polymarketTerms, ...change } });
/**
 * Changes the order while the terms stay, so that the two disagree wherever a compared member is
 * touched.
 */
const withOrder = (change: object) => ({
  ...preparation,
  authorizations: [{ ...polymarketOrder, ...change }],
});

/**
 * Only these members of the error are compared; what else it carries does not matter here.
 */
const invalid = { status: 502, code: 'INVALID_RESPONSE', message: 'Invalid purchase response' };

test('sound preparations are handed on as received', () => {
  // A FOK target needs a matching order type, which is why the last sound case changes terms and
  // authorization together.
  const fokTarget = { ...polymarketTerms.target, kind: 'polymarket_fok' };
  const { budgetUsd, ...oneDollar } = sponsorship;
  const sound = [
    preparation,
    hip4Preparation,
    { ...preparation, terms: { ...polymarketTerms, funding }, authorizations: [source, polymarketOrder] },
    withTerms({ sponsorship }),
    {
      ...withTerms({ sponsorship: oneDollar, target: fokTarget }),
      authorizations: [{ ...polymarketOrder, orderType: 'FOK' }],
    },
  ];
  // toBe compares identity, so a reader that returned an equal copy would fail.
  for (const value of sound) expect(parsePredictionPurchasePreparation(value)).toBe(value);
});

// The repeated set-up step gets its own id 'x', so that the rule for distinct steps has to catch
// it and not the one for distinct ids. The nonce that is off by one is 102, where approve_agent
// requires 100 + 1 = 101.
test.each<[string, unknown]>([
  ['no record', null],
  ['another version', { ...preparation, version: 'v2' }],
  ['a short id', { ...preparation, purchaseId: 'short' }],
  ['an unreadable date', { ...preparation, expiresAt: 'soon' }],
  ['a missing fee estimate', withTerms({ estimatedVenueFeeUsd: undefined })],
  ['missing funding', withTerms({ funding: undefined })],
  ['an amount with nine decimals', withTerms({ expectedShares: '1.123456789' })],
  ['an amount with a leading zero', withTerms({ maximumPrice: '00.5' })],
  ['a token beyond 2^256', withTerms({ outcomeTokenId: '9'.repeat(78) })],
  ['a blank label', withTerms({ outcomeLabel: ' ' })],
  ['the other fee basis', withTerms({ feeBasis: 'currently_fee_free' })],
  ['funding without its signature', withTerms({ funding })],
  [
    'pockets the wrong way round',
    withTerms({ funding: { ...funding, sourcePocket: 'polymarket_managed_pusd' } }),
  ],
  ['a second target order', { ...preparation, authorizations: [polymarketOrder, polymarketOrder] }],
  ['account set-up on Polymarket', { ...preparation, authorizations: [...setup, polymarketOrder] }],
  ['another order than the terms name', withOrder({ orderHash: `0x${'00'.repeat(32)}` })],
  ['another order type', withOrder({ orderType: 'FOK' })],
  ['another token in the order', withOrder({ orderData: { ...polymarketOrder.orderData, tokenId: '9' } })],
  [
    'another token in what gets signed',
    withOrder({
      typedData: { primaryType: 'TypedDataSign', message: { contents: { signatureType: 3, tokenId: '9' } } },
    }),
  ],
  [
    'a second token beside the signed order',
    withOrder({
      typedData: {
        primaryType: 'TypedDataSign',
        message: { ...polymarketOrder.typedData.message, tokenId: '1234567890' },
      },
    }),
  ],
  [
    'a repeated set-up step',
    { ...hip4Preparation, authorizations: [setup[0], { ...setup[0], authorizationId: 'x' }, hip4Order] },
  ],
  [
    'a set-up nonce that is off by one',
    { ...hip4Preparation, authorizations: [{ ...setup[0], nonce: 102 }, hip4Order] },
  ],
  [
    'set-up for another owner',
    {
      ...hip4Preparation,
      authorizations: [{ ...setup[0], ownerAddress: `0x${'13'.repeat(20)}` }, hip4Order],
    },
  ],
  [
    'another order on Hyperliquid',
    {
      ...hip4Preparation,
      terms: { ...hip4Terms, target: { kind: 'hip4_ioc', cloid: `0x${'00'.repeat(16)}`, shares: '2' } },
    },
  ],
  [
    'a sponsored stake below a dollar',
    withTerms({
      sponsorship,
      requestedNotionalUsd: '0.99',
      target: { ...polymarketTerms.target, collateralUsd: '0.99' },
    }),
  ],
  ['a sponsored reserve beyond the budget', withTerms({ sponsorship, venueFeeReserveUsd: '0.11' })],
  [
    'a sponsored stake other than asked',
    withTerms({ sponsorship, target: { ...polymarketTerms.target, collateralUsd: '1.05' } }),
  ],
  [
    'a sponsorship with funding',
    { ...withTerms({ sponsorship, funding }), authorizations: [source, polymarketOrder] },
  ],
  [
    'a dollar written otherwise',
    withTerms({
      sponsorship: { ...sponsorship, budgetUsd: undefined },
      requestedNotionalUsd: '1.0',
      target: { ...polymarketTerms.target, kind: 'polymarket_fok' },
    }),
  ],
])('a preparation with %s is refused', (_, value) => {
  expect(() => parsePredictionPurchasePreparation(value)).toThrow(expect.objectContaining(invalid));
});

/**
 * Shares times average price give the notional: 2.5 × 0.4 = 1.
 */
const result = {
  state: 'filled',
  filledShares: '2.5',
  filledNotionalUsd: '1',
  averagePrice: '0.4',
  orderId: null,
  settlement: 'confirmed',
};
/**
 * The terms in a status may lack token and label even on Polymarket; the preparation reader alone
 * asks for them.
 */
const status = {
  version: 'prediction-purchase-v1',
  purchaseId: 'purchase-0001',
  preparationId: 'preparation-1',
  state: 'accepted',
  active: true,
  revision: 1,
  createdAt: dates.expiresAt,
  updatedAt: dates.expiresAt,
  executionExpiresAt: dates.expiresAt,
  nextAction: 'WAIT',
  terms: { ...polymarketTerms, outcomeTokenId: undefined, outcomeLabel: undefined },
};
/**
 * State, active flag and result have to change together; the refused "filled" rows below undo one
 * of them at a time.
 */
const filled = { ...status, state: 'filled', active: false, nextAction: 'NONE', result };

// A settling status may carry a result that is already filled, provided that its settlement is
// pending and the purchase is active.
test.each<[string, unknown, boolean]>([
  ['running', status, true],
  ['filled', filled, true],
  ['settling', { ...status, state: 'settling', result: { ...result, settlement: 'pending' } }, true],
  ['without a revision', { ...status, revision: 0 }, false],
  ['in an unknown state', { ...status, state: 'done' }, false],
  ['filled but active', { ...filled, active: true }, false],
  ['filled without a result', { ...filled, result: undefined }, false],
  ['filled with a null result', { ...filled, result: null }, false],
  ['filled but not confirmed', { ...filled, result: { ...result, settlement: 'pending' } }, false],
  ['filled with another result', { ...filled, result: { ...result, state: 'unfilled' } }, false],
  ['settling but confirmed', { ...status, state: 'settling', result }, false],
  ['settling without a result', { ...status, state: 'settling' }, false],
])('a status that is %s is read or refused', (_, value, isGood) => {
  // Identity holds for the good rows because none has an amount to cut or a null result.
  if (isGood) expect(parsePredictionPurchaseStatus(value)).toBe(value);
  else expect(() => parsePredictionPurchaseStatus(value)).toThrow(expect.objectContaining(invalid));
});

test('how a status writes its amounts, and what it has not got, blocks nobody', () => {
  const { result: _, ...without } = filled;
  // Amounts are cut after eight decimals and not rounded: 0.4712345678901 becomes 0.47123456,
  // where rounding would give 0.47123457. A preparation with nine decimals is refused instead.
  const long = { ...filled, result: { ...result, averagePrice: '0.4712345678901' } };
  expect(parsePredictionPurchaseStatus(long).result?.averagePrice).toBe('0.47123456');
  const terms = { ...status.terms, expectedShares: '21.123456789' };
  expect(parsePredictionPurchaseStatus({ ...status, terms }).terms.expectedShares).toBe('21.12345678');
  const running = { ...without, state: 'accepted', active: true };
  // A null result is read as no result, which a running purchase may have. The filled row above
  // with a null result is still refused, since a fill state needs one.
  expect(parsePredictionPurchaseStatus({ ...running, result: null })).toEqual(running);
});
