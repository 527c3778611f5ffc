/*
 * Checks the routes of the affiliate, rewards and XP services against a sandbox backend, then the
 * XP estimate made on the device. The route test first creates the records whose ids it needs and
 * switches to a second person before the referral calls. The calculator is tested with small
 * hand-made tiers and finally compared with the backend's own quotes.
 */
import { connectSdk } from '@sandbox/testing/connectedSdk';
import { XPCalculator } from './XPCalculator';

test('every operation reaches its route', async () => {
  const { sdk, sandbox, expectRequests } = await connectSdk();
  const { affiliate, rewards, xpService } = sdk;
  // Comes before the log is read, so that there is an entry whose id can serve as the reward to
  // claim.
  await rewards.checkInDaily();
  const { data } = (await xpService.getLogs()) as { data: { id: string }[] };
  const rewardId = data[0]?.id ?? '';
  // Claimed by the first person, to get a payout id for the status route.
  const { payout } = (await affiliate.claim()) as { payout: { id: string } };
  const task = { taskId: 'add-funds' };
  // The referral code is used by somebody else from here on.
  sandbox.signIn('friend@example.com');
  await expectRequests([
    [() => affiliate.getProfile(), 'GET /affiliate/profile'],
    [() => affiliate.getSummary(), 'GET /affiliate/summary'],
    [() => affiliate.getProgram(), 'GET /affiliate/program'],
    [() => affiliate.getCommissions(), 'GET /affiliate/commissions'],
    [
      () => affiliate.getCommissions({ level: 1, source: 'swap', status: 'paid', page: 1, limit: 5 }),
      'GET /affiliate/commissions?level=1&source=swap&status=paid&page=1&limit=5',
    ],
    [() => affiliate.getReferrals({ page: 1, limit: 2 }), 'GET /affiliate/referrals?page=1&limit=2'],
    [() => affiliate.getReferralStats(), 'GET /affiliate/referral-stats'],
    [() => affiliate.getPayouts({ status: 'queued' }), 'GET /affiliate/payouts?status=queued'],
    [() => affiliate.getPayoutStatus(payout.id), `GET /affiliate/payout/${payout.id}`],
    [
      () => affiliate.getLeaderboard({ period: 'week', limit: 3, offset: 0 }),
      'GET /affiliate/leaderboard?period=week&limit=3&offset=0',
    ],
    [() => affiliate.getCampaigns(), 'GET /affiliate/campaigns'],
    [() => affiliate.setVanityCode('adatrades'), 'POST /affiliate/vanity-code', { code: 'adatrades' }],
    [() => affiliate.attributeReferral('Welcome'), 'POST /affiliate/attribute', { code: 'Welcome' }],
    [() => affiliate.checkAttribution(), 'GET /affiliate/check'],
    [
      () => affiliate.addRetroactiveReferral('Welcome'),
      'POST /affiliate/add-retroactive',
      { referrerCode: 'Welcome' },
    ],

    [() => rewards.getUserRewards(), 'GET /rewards/user'],
    [() => rewards.getAvailableTasks(), 'GET /rewards/availableTasks'],
    [() => rewards.getCampaigns(), 'GET /rewards/campaigns'],
    [() => rewards.getTraderCashback(), 'GET /rewards/trader-cashback'],
    [() => rewards.claimTraderCashback(), 'POST /rewards/trader-cashback/claim'],
    [() => rewards.completeTask(task.taskId), 'POST /rewards/completeTask', task],
    [() => rewards.claimTaskReward(task.taskId), 'POST /rewards/claimTaskReward', task],
    [() => rewards.checkInDaily(), 'POST /rewards/checkInDaily', {}],
    [() => rewards.claimReward(rewardId), 'POST /rewards/claim', { rewardId }],
    [() => rewards.getLeaderboard(), 'GET /rewards/leaderboard?limit=10'],
    [
      () => rewards.syncClientStreak(3, null),
      'POST /rewards/syncClientStreak',
      { streak: 3, lastCheckIn: null },
    ],
    [() => rewards.getXpConfig(), 'GET /rewards/xp-config'],
    [
      () => rewards.getXpQuote({ action: 'swap', usdAmount: 5 }),
      'GET /rewards/xp-quote?action=swap&usdAmount=5',
    ],
    [() => xpService.getLogs({ page: 1 }), 'GET /xp/logs?page=1'],
  ]);
  // Sees the referral that the requests above have made.
  expect(await affiliate.checkAttribution()).toMatchObject({
    success: true,
    isReferred: true,
    referrerUsername: 'nuvra',
  });
  // A second referral of the same person fails as a rejected promise, not as a returned value.
  await expect(affiliate.attributeReferral('Welcome')).rejects.toThrow('already referred');
});

test('an answer without a total counts none', async () => {
  const { sdk } = await connectSdk();
  // Replaces one answer only; later calls of get reach the sandbox again.
  jest.spyOn(sdk.xpService, 'get').mockResolvedValueOnce({ data: [] });
  expect(await sdk.xpService.getLogs()).toEqual({ data: [], total: 0 });
});

describe('XP on the device', () => {
  // Listed with the higher tier first, so the calculator has to sort. The tier from 100 has no max
  // and is open at the top.
  const swap = [
    { min: 100, xpPerDollar: 3 },
    { min: 0, max: 100, xpPerDollar: 2 },
  ];
  // The tiers overlap from 10 up to 50, where the one with the lower min must win.
  const onramp = [
    { min: 0, max: 50, xpPerDollar: 1 },
    { min: 10, max: 100, xpPerDollar: 9 },
  ];
  const config = { capPerActionXp: 250, tiers: { swap, onramp, offramp: [] } };

  // 99.99 dollars at 2 XP make 199.98, rounded down to 199. 100 dollars fall into the next tier
  // and make 300, cut to the cap of 250. On the ramp, 20 dollars earn 20 by the first tier, not
  // 180 by the second, and 100 earns nothing because max is excluded. toString exists on every
  // plain object, but is not an own key of the tiers.
  test.each([
    ['swap', 99.99, 199],
    ['swap', 100, 250],
    ['swap', 0, 0],
    ['swap', Number.NaN, 0],
    ['onramp', 20, 20],
    ['onramp', 100, 0],
    ['offramp', 20, 0],
    ['toString', 20, 0],
  ])('%s of %d dollars earns %d', (action, dollars, xp) => {
    expect(new XPCalculator(config).quote(action as 'swap', dollars).xp).toBe(xp);
  });

  test('needs the cap and all three lists', () => {
    // A missing cap is not a finite number, which the constructor refuses.
    expect(() => new XPCalculator({ tiers: config.tiers } as typeof config)).toThrow();
    // Without offramp, copying the list for sorting throws.
    const tiers = { swap, onramp } as unknown as typeof config.tiers;
    expect(() => new XPCalculator({ ...config, tiers })).toThrow();
  });

  test('agrees with the backend', async () => {
    const { sdk } = await connectSdk();
    // Covers nothing spent, a fraction, a round amount and a large one.
    for (const usdAmount of [0, 99.5, 100, 5000]) {
      const { data } = (await sdk.rewards.getXpQuote({ action: 'swap', usdAmount })) as {
        data: { xp: number | string };
      };
      // The backend may send the figure as text, hence Number. If the SDK has no calculator, the
      // left side is undefined and the test fails.
      expect(sdk.xp?.quote('swap', usdAmount).xp).toBe(Number(data.xp));
    }
  });
});
