/*
 * Runs the predictions client against the sandbox through whole stories: setting up an account,
 * trading and redeeming, ranking a feed, and buying a combo. Each test gets its own trader, whose
 * client makes the calls and whose `sign` stands for the wallet. What one call returns feeds the
 * next, so the steps inside a test cannot be reordered. Where a story needs something that the
 * client cannot cause, such as a settled market, missing cash or time that has passed, the test
 * changes the sandbox directly.
 */
import { LISTED_AFTER_MS } from '@sandbox/world/venue/listings.ts';
import { steerRedemptions } from '@sandbox/world/venue/redemptions.ts';
import { settleMarket } from '../../../../sandbox/world/markets/world.ts';
import { debit, predictionCash } from '../../../../sandbox/world/money/holdings.ts';
import { venueAccountOf, walletOf } from '../../../../sandbox/world/venue/venueAccount.ts';
import { connectTrader, type Trader, told } from '../trader.fixture';
import type { PredictionForYouResponse } from './feed';

let trader: Trader;
// Connected anew for each test, because the tests spend cash, settle a market and move the time
// on.
beforeEach(() => {
  trader = connectTrader();
});
afterEach(() => trader.sandbox.disconnect());

const platform = 'polymarket';

test('a new account is set up step by step until it may trade', async () => {
  const { client, wallet } = trader;
  const fresh = { isAuthorized: false, isDeployed: false, isApproved: false };
  // The trading test below places orders without any setup, so the ready state has to be taken
  // away first; otherwise there would be no missing step to walk through.
  Object.assign(venueAccountOf(trader.sandbox, trader.personId), fresh);
  expect(await client.getSetupStatus(platform)).toMatchObject({
    tradeReady: false,
    nextAction: 'SETUP_REQUIRED',
  });

  await client.prepareSetup(platform, wallet.address, 'deposit');
  const { proxyAddress } = await client.executeSetup({
    platform,
    address: wallet.address,
    walletType: 'deposit',
  });
  const { typedData } = await client.getAuthMessage(platform, wallet.address);
  // The timestamp and the nonce are taken from the very message that was signed, so that what is
  // sent agrees with what the signature covers.
  await client.verifyAuth({
    platform,
    signature: await trader.sign(typedData ?? {}),
    signerAddress: wallet.address,
    timestamp: String(typedData?.message?.timestamp),
    nonce: String(typedData?.message?.nonce),
    proxyAddress,
    walletType: 'deposit',
  });
  expect(await client.getApprovalStatus(platform, wallet.address, proxyAddress)).toMatchObject({
    needsApproval: true,
  });
  const approvals = await client.prepareApprovals(platform, wallet.address, proxyAddress, 'deposit');
  // Null would mean that no approval is missing. The throw also narrows the type, so that
  // `typedData` can be read below.
  if (!approvals) throw new Error('Nothing to approve');
  const signature = await trader.sign(approvals.typedData);
  const { nonce, deadline } = approvals;
  await client.executeApprovals({
    signature,
    address: wallet.address,
    proxyAddress,
    nonce: String(nonce),
    deadline: String(deadline),
    platform,
  });
  expect(await client.getSetupStatus(platform)).toMatchObject({ tradeReady: true, proxyAddress });
  // The call that gave typed data before the approval now gives null: this is how a caller learns
  // that there is nothing left to sign.
  expect(await client.prepareApprovals(platform, wallet.address)).toBeNull();
});

test('orders are previewed, placed, cancelled, and what they bought is redeemed', async () => {
  const { client, sandbox } = trader;
  const market = trader.market();
  // The price is left out because each use sets its own. `as const` keeps `side` the literal 0; as
  // a plain number it would not fit the `0 | 1` of an order.
  const order = {
    marketId: market.id,
    side: 0,
    size: 20,
    strategy: 'LIMIT',
    outcomeIndex: 0,
    platform,
  } as const;
  expect(await client.previewOrder({ ...order, price: 0.99 })).toMatchObject({ executable: true });

  // Takes one order through preparing, signing and submitting, and gives its id. The spread
  // carries `orderData` and `hash` back as they came, since the signature belongs to exactly the
  // order that was prepared.
  async function place(price: number, orderType: string): Promise<string> {
    const prepared = await client.prepareOrder({ ...order, price, orderType, includePreview: true });
    expect(prepared.preview?.executable).toBe(true);
    const record = {
      ...prepared,
      signature: await trader.sign(prepared.typedData),
      strategy: 'limit',
      pricePerShareWei: prepared.pricePerShareWei ?? '',
      platform,
    };
    type Submitted = { orderId: string };
    const { orderId } = await told<Submitted>(client.submitOrder(record));
    // Sent again with the same hash, it is the same order.
    expect(await client.submitOrder(record)).toMatchObject({ orderId });
    return orderId;
  }

  // At 0.01 the order finds no match and stays open, so there is something to list and cancel. The
  // one at 0.99 further down is matched, which gives the shares to redeem.
  const resting = await place(0.01, 'GTC');
  expect(await client.getOrders(platform)).toHaveLength(1);
  expect(await client.getOrderScoring(platform, resting)).toEqual({ scoring: false });
  await client.cancelOrders(platform, resting);
  expect(await client.getOrders(platform)).toEqual([]);

  const filled = await place(0.99, 'FAK');
  expect(await client.getOrder(platform, filled)).toMatchObject({ status: 'MATCHED' });
  expect(await client.getOrderMatches({ platform })).toMatchObject({ matches: [{ orderId: filled }] });

  // The 0 is the `outcomeIndex` that the order bought, and `tokenIds[0]` below belongs to the same
  // outcome.
  settleMarket(sandbox, market, 0);
  // Without a delay the paid amount can be read from the balance right after the redemption.
  steerRedemptions(sandbox, { delayMs: 0 });
  const before = BigInt((await client.getBalance(platform)).balance ?? 0);
  const position = { conditionId: market.conditionId, tokenId: market.tokenIds[0] };
  type Prepared = { typedData: object; nonce: string; deadline: string };
  const { typedData, nonce, deadline } = await told<Prepared>(
    client.prepareRedeem({ ...position, shareBalance: '20', platform }),
  );
  const signature = await trader.sign(typedData);
  expect(
    await client.executeRedeem({ ...position, signature, nonce, deadline, platform }, 'redeem-1'),
  ).toMatchObject({ hash: expect.stringMatching(/^0x/) });
  // Twenty shares pay 1 each, in units of six decimals: 20 × 1_000_000 = 20_000_000. The price
  // paid does not enter, because `before` was read after the purchase.
  expect(BigInt((await client.getBalance(platform)).balance ?? 0) - before).toBe(20_000_000n);
  // Put into the path as it is, this id would make the URL resolve to `/predictions/positions`,
  // which is another address. The 404 shows that it was looked up as an order id.
  await expect(client.getOrder(platform, '../positions')).rejects.toMatchObject({ status: 404 });
});

test('interests rank the feed; a change made elsewhere is not overwritten', async () => {
  const { client } = trader;
  const interests = {
    onboardingStatus: 'completed',
    subtopicSlugs: [],
    excludedTopicSlugs: ['sports'],
    taxonomyVersion: 1,
  };
  expect((await client.getPredictionPreferences()).revision).toBe(0);
  expect((await client.getPredictionForYou({ limit: 5 })).state).not.toBe('personalized');
  const update = { ...interests, expectedRevision: 0, categorySlugs: ['culture'] };
  expect(await client.updatePredictionPreferences(update)).toMatchObject({ revision: 1 });
  // The same update goes out twice. The first expects revision 0, finds it and makes it 1; the
  // second still expects 0 and is refused, so an outdated copy cannot replace newer interests.
  await expect(client.updatePredictionPreferences(update)).rejects.toMatchObject({
    status: 409,
    error: { code: 'PREDICTION_PREFERENCES_REVISION_CONFLICT' },
  });

  const pages: PredictionForYouResponse[] = [
    await client.getPredictionForYou({ limit: 4, includeCombos: true }),
  ];
  const [first] = pages;
  expect(first).toMatchObject({ state: 'personalized', hasMore: true });
  expect(first?.items.every(({ reasonCodes }) => reasonCodes.includes('preferred_category'))).toBe(true);
  const { nextCursor, feedSessionId = '' } = first ?? {};
  // Cursor and session id both come from the first page. With 4 items a page, that one held ranks
  // 1 to 4, so this one starts at rank 5.
  const second = await client.getPredictionForYou({ limit: 4, cursor: nextCursor ?? '', feedSessionId });
  expect(second).toMatchObject({ feedSessionId, items: [{ rank: 5 }, {}, {}, {}] });
  await client.reportPredictionEngagement({ events: [{ clientEventId: 'e1', type: 'open' }] });
});

test('a combo is quoted, signed and confirmed', async () => {
  const { client, wallet } = trader;
  const answer = await fetch(
    'http://localhost:8787/api/v1/predictions/combos/markets?status=active&limit=20',
  );
  type Listed = { conditionId: string; outcomes: { yes: { positionId: string } } };
  const { data } = (await answer.json()) as { data: { legs: Record<string, Listed[]> }[] };
  // Of two events: picks of the same one cannot be combined.
  const legs = data.slice(0, 2).map((event) => {
    // The legs are grouped in lists by kind; `flat` joins the lists, and the first market found
    // stands for its event.
    const [market] = Object.values(event.legs).flat();
    if (!market) throw new Error('This event has no legs');
    return { conditionId: market.conditionId, positionId: market.outcomes.yes.positionId };
  });
  expect(await client.validateComboLegs({ legs })).toMatchObject({ status: 'valid', issues: [] });

  const maker = walletOf(trader.sandbox, trader.personId);
  type Execution = { executionId: string; status: string; quote: { typedData: object } };
  // Asks for a quote, lets 2000 ms pass in the sandbox until it is ready, and signs it. The key is
  // a parameter so that the two quotes of this test are separate requests.
  async function quote(idempotencyKey: string) {
    const request = {
      idempotencyKey,
      legPositionIds: legs.map(({ positionId }) => positionId),
      direction: 'BUY',
      side: 'YES',
      requestedSize: { unit: 'notional', valueE6: '5000000' },
      signerAddress: wallet.address,
      makerAddress: maker,
      signatureType: 3,
    } as const;
    const { executionId, status } = await told<Execution>(client.createComboRfq(request, idempotencyKey));
    expect(status).toBe('created');
    trader.pass(2000);
    const quoted = await told<Execution>(client.getComboExecution(executionId));
    expect(quoted.status).toBe('quote_ready');
    return { executionId, signature: await trader.sign(quoted.quote.typedData) };
  }

  const { executionId, signature } = await quote('combo-1');
  await client.submitComboSignature(executionId, { signature }, 'combo-2');
  trader.pass(10_000);
  expect(await client.getComboExecution(executionId)).toMatchObject({ status: 'confirmed' });
  // A confirmed execution can no longer be cancelled. That comes back as an ordinary answer with
  // `success: false`, not as a rejected call.
  expect(await client.cancelComboExecution(executionId, 'combo-3')).toEqual({ success: false });
  trader.pass(LISTED_AFTER_MS);
  expect(await client.getComboActivity({ address: maker })).toMatchObject({ activity: [{}] });

  const unpaid = await quote('combo-4');
  await client.submitComboSignature(unpaid.executionId, { signature: unpaid.signature }, 'combo-5');
  // The cash goes after the signature is handed in and before time moves on, so the signature is
  // accepted and the execution fails only later.
  debit(trader.sandbox, trader.personId, predictionCash(), 68_000_000n);
  trader.pass(10_000);
  expect(await client.getComboExecution(unpaid.executionId)).toMatchObject({ status: 'failed' });
});

test('the reads of the venue account answer', async () => {
  const { client } = trader;
  const reads = [
    client.getCurrentRebates({ date: '2026-03-02' }),
    client.getPolymarketNotifications(),
    client.getRelayerTransactions(),
    client.getPolymarketApiKeys(),
  ];
  // The expected list is built from `reads`, so a read added above is checked without a change
  // here.
  expect(await Promise.all(reads)).toEqual(reads.map(() => ({ data: [] })));
});
