import { feedback } from '@sandbox/services/app/appContent.ts';
import { connectSdk } from '@sandbox/testing/connectedSdk';
import { rpcEndpoints } from '@sandbox/world/chains/rpcEndpoints.ts';
import { setShareOfForms } from '@sandbox/world/forms.ts';
import type { ConnectedSandbox } from '../../../../jest/sandbox';
import type { AppService } from './AppService';
import type { UserService } from './UserService';

// Answers are compared as they come.
setShareOfForms(0);

let connected: Awaited<ReturnType<typeof connectSdk>>;
let sandbox: ConnectedSandbox;
let app: AppService;
let user: UserService;

beforeEach(async () => {
  jest.useFakeTimers({
    now: Date.UTC(2026, 0, 15),
    doNotFake: ['setTimeout', 'clearTimeout', 'setImmediate'],
  });
  connected = await connectSdk();
  ({
    sandbox,
    sdk: { app, user },
  } = connected);
});
afterEach(() => {
  sandbox.disconnect();
  jest.useRealTimers();
});

const answer = (path: string, status: number, body: unknown = {}) =>
  sandbox.faults.add({ kind: 'error', path: `/api${path}`, status, body });

test('every operation reaches its route', async () => {
  const { bonuses } = (await user.getSurpriseBonuses()) as { bonuses: { id: string }[] };
  const bonus = bonuses[0]?.id ?? '';
  await connected.expectRequests([
    [() => app.getCategories(), 'GET /categories'],
    [() => app.getTokensByCategory('layer-1'), 'GET /category/layer-1/tokens'],
    [() => app.fetchCategoriesAnalysis(), 'GET /categories/analytics'],
    [() => app.submitFeedback({ message: 'Hi' }), 'POST /submitFeedback', { message: 'Hi' }],
    [() => app.getRpcEndpoints(), 'GET /config/rpc-endpoints'],
    [() => app.getBanners(), 'GET /banners'],
    [() => app.getSpotlightToken(), 'GET /spotlight'],
    [() => user.getProfile(), 'GET /user'],
    [() => user.updateProfile({ avatar: '' }), 'POST /user', { avatar: '' }],
    [() => user.selfExcludeFromPolymarket(), 'POST /me/self-exclusion'],
    [() => user.getTransactions(), 'GET /walletHistory'],
    [() => user.getTransactions({ limit: 0, offset: 20 }), 'GET /walletHistory?offset=20'],
    [() => user.getPortfolio(), 'GET /wallet-portfolio'],
    [() => user.checkUsername('ada'), 'POST /check-username', { userName: 'ada' }],
    [() => user.resolveUsername('maya'), 'POST /resolve-username', { username: 'maya' }],
    [() => user.getNFTs(), 'GET /nfts'],
    [() => user.getSurpriseBonuses(), 'GET /surprise-bonuses'],
    [
      () => user.claimSurpriseBonus(bonus, 'tx'),
      `POST /surprise-bonuses/${bonus}/claim`,
      { claimTxId: 'tx' },
    ],
  ]);
});

describe('the app’s content', () => {
  test('categories lead to their tokens', async () => {
    const { categories } = (await app.getCategories()) as {
      categories: { id: string; tokenCount: number }[];
    };
    const [category] = categories;
    const { tokens } = (await app.getTokensByCategory(category?.id ?? '')) as { tokens: unknown[] };
    expect(tokens).toHaveLength(category?.tokenCount ?? 0);
    await expect(app.fetchCategoriesAnalysis()).resolves.toMatchObject({ success: true });
    await expect(app.getTokensByCategory('../banners')).rejects.toMatchObject({ status: 404 });
  });

  test('feedback arrives', async () => {
    await app.submitFeedback({ message: 'Nice charts' });
    expect(feedback(sandbox)).toMatchObject([{ record: { message: 'Nice charts' } }]);
  });

  test('only usable RPC addresses are given, and no answer is not taken for none', async () => {
    rpcEndpoints(sandbox).solana = ['https://rpc.example'];
    await expect(app.getRpcEndpoints()).resolves.toMatchObject({ solana: ['https://rpc.example'] });
    const solana = [' https://a.example ', 'https://a.example', '', 7];
    answer('/config', 200, { data: { solana, base: 'https://b.example', bsc: [''] } });
    await expect(app.getRpcEndpoints()).resolves.toEqual({ solana: ['https://a.example'] });
    for (const body of [[], 'text']) {
      answer('/config', 200, body);
      await expect(app.getRpcEndpoints()).rejects.toThrow('could not be read');
    }
    answer('/config', 500);
    await expect(app.getRpcEndpoints()).rejects.toMatchObject({ status: 500 });
  });

  test('active banners come by priority, then newest first, and are kept for five minutes', async () => {
    const banner = (id: string, priority: number, day: number, isActive = true) => ({
      id,
      priority,
      isActive,
      createdAt: new Date(Date.UTC(2026, 0, day)).toISOString(),
    });
    const banners = [
      banner('low', 1, 9),
      banner('old', 5, 1),
      banner('new', 5, 2),
      banner('off', 9, 3, false),
    ];
    answer('/banners', 200, { banners });
    const ids = async () => (await app.getBanners()).map(({ id }) => id);
    expect(await ids()).toEqual(['new', 'old', 'low']);
    jest.setSystemTime(Date.now() + 299999);
    expect(await ids()).toEqual(['new', 'old', 'low']);
    jest.setSystemTime(Date.now() + 1);
    expect(await ids()).toEqual(['first-prediction', 'combos']);
  });

  test.each([
    [503, 'the last ones'],
    [404, 'nothing'],
    [0, 'nothing'],
  ])('when refreshing fails with status %i, banners and spotlight show %s', async (status, shown) => {
    const [banners, spotlight] = [await app.getBanners(), await app.getSpotlightToken()];
    expect(banners).toHaveLength(2);
    expect(spotlight?.token).toBeDefined();
    jest.setSystemTime(Date.now() + 3600000);
    for (const path of ['/banners', '/spotlight']) {
      if (status === 0) sandbox.faults.add({ kind: 'lose-answer', path: `/api${path}` });
      else answer(path, status);
    }
    const keepsContent = shown === 'the last ones';
    await expect(app.getBanners()).resolves.toEqual(keepsContent ? banners : []);
    await expect(app.getSpotlightToken()).resolves.toEqual(keepsContent ? spotlight : null);
  });

  test('failures that nothing can stand in for reach the caller', async () => {
    answer('/banners', 503);
    await expect(app.getBanners()).rejects.toMatchObject({ status: 503 });
    answer('/banners', 200, {});
    await expect(app.getBanners()).rejects.toMatchObject({ code: 'INVALID_RESPONSE' });
  });

  test('having no spotlight is remembered, too', async () => {
    answer('/spotlight', 200, { success: true });
    await expect(app.getSpotlightToken()).resolves.toBeNull();
    await expect(app.getSpotlightToken()).resolves.toBeNull();
    app.clearContentCache();
    await expect(app.getSpotlightToken()).resolves.toMatchObject({ token: { verified: true } });
  });
});

describe('the person’s records', () => {
  test('a name is free until somebody takes it', async () => {
    expect(await user.checkUsername('ada')).toBe(true);
    expect(await user.checkUsername('Maya')).toBe(false);
    answer('/check-username', 409);
    expect(await user.checkUsername('Maya')).toBe(false);
    await expect(user.updateProfile({ username: 'Ada' })).resolves.toMatchObject({
      updatedFields: { userName: 'ada' },
    });
    await expect(user.updateProfile({ username: 'maya' })).rejects.toMatchObject({ status: 409 });
    await expect(user.getProfile()).resolves.toMatchObject({ user: { userName: 'ada' } });
    await expect(user.resolveUsername('@maya')).resolves.toMatchObject({
      addresses: { bnbAddress: expect.stringMatching(/^0x[0-9a-fA-F]{40}$/), solAddress: expect.any(String) },
    });
  });

  test('self-exclusion gives the profile that carries it', async () => {
    await expect(user.selfExcludeFromPolymarket()).resolves.toMatchObject({
      tradingRestriction: { scope: 'polymarket', reason: 'self_exclusion' },
    });
  });

  test('the older portfolio tells what the chain platform tells', async () => {
    const { totals } = (await connected.sdk.chainPlatform.getPortfolio()) as {
      totals: { visibleUsd: string };
    };
    await expect(user.getPortfolio()).resolves.toMatchObject({
      userBalance: Number(totals.visibleUsd),
      walletBalances: { 'solana:native': 2.5 },
    });
  });

  test('a bonus is claimed once', async () => {
    const { bonuses } = (await user.getSurpriseBonuses()) as { bonuses: { id: string }[] };
    const id = bonuses[0]?.id ?? '';
    await expect(user.claimSurpriseBonus(id)).resolves.toMatchObject({
      bonus: { status: 'claimed', claimTxId: null },
    });
    await expect(user.claimSurpriseBonus(id, 'tx')).rejects.toMatchObject({ status: 409 });
  });
});
