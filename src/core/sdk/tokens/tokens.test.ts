import { connectSdk } from '@sandbox/testing/connectedSdk';

const JUP = 'JUPyiwrYJFskUPiHa7hkeR8VUtAeFoSYbKedZNsDvCN';

test('every operation reaches its route', async () => {
  const { sdk, expectRequests } = await connectSdk();
  const { tokens, gas, favorites, social, transactions } = sdk;
  const about = `address=${JUP}&chain=solana`;
  await expectRequests([
    [() => tokens.getTokenInfo(JUP, 'solana'), `GET /token-info?${about}`],
    [() => tokens.getListedTokens(), 'GET /listedTokens'],
    [() => tokens.getSolanaTokens(), 'GET /listedTokens?chain=solana'],
    [() => tokens.getBscTokens(), 'GET /listedTokens?chain=bsc'],
    [() => tokens.getBaseTokens(), 'GET /listedTokens?chain=base'],
    [() => tokens.getRobinhoodTokens(), 'GET /listedTokens?chain=robinhood'],
    [() => tokens.getListedTokensByCategory('meme'), 'GET /listedTokens'],
    [() => tokens.getTrendingTokens(), 'GET /trending-tokens'],
    [() => tokens.getTrendingTokens('base'), 'GET /trending-tokens?chain=base'],
    [() => tokens.getChartData(JUP, 'solana', '24H'), `GET /history-price?${about}&timeFrame=24H`],
    [() => tokens.getTokenOhlcv(JUP, 'solana', '7D'), `GET /price-ohlcv?${about}&timeFrame=7D`],
    [() => tokens.getTokenSecurity(JUP), `GET /token-security?address=${JUP}`],
    [() => tokens.searchTokens('a&b'), 'GET /birdeye-token-search?query=a%26b'],
    [
      () => tokens.searchTokens('jup', 'solana', { limit: 5, offset: 0 }),
      'GET /birdeye-token-search?query=jup&chain=solana&limit=5&offset=0',
    ],
    [() => tokens.getTokenMetadata(JUP, 'solana'), `GET /token-metadata?${about}`],
    [() => tokens.getTokenHolders(JUP, 'solana'), `GET /tokens/${JUP}/holders?chain=solana`],
    [() => tokens.getTokenTransfers(JUP, 'solana'), `GET /tokens/${JUP}/transfers?chain=solana`],
    [() => gas.getAllGas(), 'GET /gas/all'],
    [() => gas.getChainGas('base'), 'GET /gas/base'],
    [() => favorites.addFavorite(JUP, 'solana'), 'POST /favorites', { tokenAddress: JUP, chain: 'solana' }],
    [() => favorites.getFavorites(), 'GET /favorites'],
    [() => favorites.getFavorites('solana'), 'GET /favorites?chain=solana'],
    [() => favorites.checkFavorite(JUP, 'solana'), `GET /favorites/check?tokenAddress=${JUP}&chain=solana`],
    [() => favorites.removeFavorite(JUP), `DELETE /favorites?tokenAddress=${JUP}`, {}],
    [() => social.initTelegramLink(), 'POST /telegram/link/generate'],
    [() => transactions.recordTransaction({ txHash: '0x1' }), 'POST /transactions/record', { txHash: '0x1' }],
  ]);
});

test.each(['discord', 'x'] as const)('%s is linked over its own page', async (provider) => {
  const { sdk, sandbox, expectRequests } = await connectSdk();
  const { social } = sdk;
  const [begin, complete] =
    provider === 'discord'
      ? [social.initDiscordLink.bind(social), social.completeDiscordLink.bind(social)]
      : [social.initXLink.bind(social), social.completeXLink.bind(social)];
  const request = { redirectUri: 'https://nuvra.example/oauth', appRedirectUri: 'nuvra://oauth' };
  const { url = '', state = '' } = await begin(request);
  const back = new URL((await sandbox.fetch(url)).headers.get('location') ?? '');
  const answer = { code: back.searchParams.get('code') ?? '', state, redirectUri: request.redirectUri };
  await expect(complete({ ...answer, code: 'guessed' })).rejects.toMatchObject({ status: 400 });
  await expectRequests([
    [() => begin(request), `POST /social/${provider}/link`, request],
    [() => complete(answer), `POST /social/${provider}/complete`, answer],
  ]);
});

test('a path that comes from data steers no request', async () => {
  const { sdk } = await connectSdk();
  const paths: string[] = [];
  jest.spyOn(sdk.tokens, 'get').mockImplementation(async (path) => {
    paths.push(new URL(`http://backend/api${path}`).pathname);
    return undefined as never;
  });
  for (const address of ['a/b?c', '..', '%2e%2e']) await sdk.tokens.getTokenHolders(address, 'base');
  expect(paths).toEqual([
    '/api/tokens/a%2Fb%3Fc/holders',
    '/api/tokens/%252E%252E/holders',
    '/api/tokens/%252e%252e/holders',
  ]);
});

test('answers in their other forms', async () => {
  const { sdk } = await connectSdk();
  const get = jest.spyOn(sdk.tokens, 'get');
  for (const [body, expected] of [
    [[1], [1]],
    [{ trendingTokens: [2] }, [2]],
    [{ trendingTokens: null }, []],
  ]) {
    get.mockResolvedValueOnce(body);
    expect(await sdk.tokens.getTrendingTokens()).toEqual(expected);
  }
  get.mockResolvedValueOnce([{ id: 1, categories: ['meme'] }, { id: 2, categories: ['memes'] }, { id: 3 }]);
  expect(await sdk.tokens.getListedTokensByCategory('meme')).toEqual([{ id: 1, categories: ['meme'] }]);

  jest
    .spyOn(sdk.transactions, 'post')
    .mockResolvedValueOnce({})
    .mockResolvedValueOnce({ status: 'done', xpAwarded: '5' });
  expect(await sdk.transactions.recordTransaction({})).toEqual({ status: 'ok' });
  expect(await sdk.transactions.recordTransaction({})).toEqual({ status: 'done' });
});
