/*
 * Tests the social backend from end to end, mostly through the app's own socialApi client, against
 * a fresh sandbox for each test. The sandbox reads its time from the shared variable now, so a
 * test moves the clock by changing it. Orders are prepared, signed and submitted as the app does
 * it, and their results are then looked for in posts, feeds and counts. Levers under /sandbox
 * bring about what a person cannot, such as a new snapshot or an approval. Expected values are
 * often taken from the world's own functions, so that what is served is checked against what is
 * stored.
 */
import { hashTypedData } from 'viem';
import { type ConnectedSandbox, connectSandbox } from '../../../jest/sandbox.ts';
import { socialApi } from '../../../src/core/social/socialClient.ts';
import type { Json } from '../../api.ts';
import { givePosition } from '../../testing/givePosition.ts';
import { readyPerson } from '../../testing/readyPerson.ts';
import { signHashAs } from '../../testing/signAs.ts';
import { bookOf, tradesBetween } from '../../world/markets/quotes.ts';
import { allEvents, findMarket, isTrading, settleMarket } from '../../world/markets/world.ts';
import { issueAccessToken, personByEmail } from '../../world/people/people.ts';
import { crowdMembers, memberOf } from '../../world/social/members.ts';
import { postsOf } from '../../world/social/posts.ts';
import { givePastCalls } from '../../world/venue/pastCalls.ts';

const ADA = 'ada@example.com';
const BEN = 'ben@example.com';

let sandbox: ConnectedSandbox;
let now: number;
beforeEach(() => {
  // The clock has to be set before connecting and is handed over as a function, not as a number;
  // otherwise a later change of now would not reach the sandbox.
  now = Date.now();
  sandbox = connectSandbox({ now: () => now });
});
afterEach(() => sandbox.disconnect());

/**
 * These helpers look at the sandbox when they are called, so they work for whichever one the
 * current test has.
 */
const personOf = (email: string) => personByEmail(sandbox, email).person;
const tokenOf = (email: string) => issueAccessToken(sandbox, personOf(email));
const profileOf = (email: string) => memberOf(sandbox, personOf(email)).profileId;

/**
 * Calls a path directly as Ada: with a body it is a POST, without one a GET. The idempotency key
 * is the hash in the body, so submitting the same order twice sends the same key both times.
 */
async function ask(path: string, body?: Json) {
  const answer = await sandbox.fetch(`http://localhost${path}`, {
    method: body ? 'POST' : 'GET',
    headers: { authorization: `Bearer ${tokenOf(ADA)}`, 'x-idempotency-key': String(body?.hash) },
    ...(body && { body: JSON.stringify(body) }),
  });
  return answer.json();
}

/**
 * Pulls a lever and fails the test at once if it did not work, rather than at some later
 * expectation.
 */
async function pull(path: string, values: Json): Promise<void> {
  expect(await ask(`/sandbox${path}`, values)).toMatchObject({ success: true });
}

/** A market that stays open, and the price at which its first outcome is to be had. */
function openMarket() {
  // The market must have more than a day left (86,400,000 ms), so that moving the clock by minutes
  // does not close it. An empty book counts as a price of 1 and drops out. An ask below 0.8 is
  // what lets a market order at 0.9 fill.
  const market = allEvents(sandbox)
    .filter(({ platform, endsAt }) => platform === 'polymarket' && endsAt > now + 86_400_000)
    .flatMap(({ markets }) => markets)
    .find((one) => isTrading(sandbox, one) && (bookOf(one, 0, now).asks[0]?.price ?? 1) < 0.8);
  if (!market) throw new Error('Nothing is open');
  return market;
}

/** Buys the first outcome as the app does, twice because the answer was lost, and gives the order's id. */
async function buy(price: number, strategy: 'MARKET' | 'LIMIT', more: Json = {}): Promise<string> {
  const person = readyPerson(sandbox, ADA);
  const path = '/api/v1/predictions/orders';
  const order = { marketId: openMarket().conditionId, side: 0, size: 10, price, strategy };
  // Preparing gives the order's hash and the typed data to sign. The signature is made over the
  // hash of that data, and submitting needs only the order's hash with the signature.
  const { hash, typedData } = await ask(`${path}/prepare`, order);
  const signature = signHashAs(sandbox, person.id, hashTypedData(typedData));
  // Both submissions must answer with the same order id, so every test that buys also checks that
  // a repeat is harmless.
  for (const _ of ['lost', 'heard']) {
    expect(await ask(`${path}/submit`, { hash, signature, ...more })).toMatchObject({ orderId: hash });
  }
  return hash;
}

describe('the feed', () => {
  test('goes on from page to page while new posts arrive, and tells only trades that were made', async () => {
    const seen: string[] = [];
    let cursor: string | null = null;
    // Ten minutes pass after each page, time for new posts to arrive at the top. The cursor must
    // still go on where the last page ended.
    for (let page = 0; page < 4; page++) {
      const { posts, nextCursor } = await socialApi.getFeed(null, { scope: 'trending', cursor });
      expect(posts).toHaveLength(20);
      seen.push(...posts.map(({ id }) => id));
      cursor = nextCursor;
      now += 600_000;
    }
    // Four pages of 20 make 80 different ids; a post that slid from one page onto the next would
    // make the set smaller.
    expect(new Set(seen).size).toBe(80);
    // Filtering the world's posts by the ids seen keeps the world's order, so this compares the
    // order of the pages and not only their content.
    expect(seen).toEqual(
      postsOf(sandbox)
        .filter(({ id }) => seen.includes(id))
        .map(({ id }) => id),
    );

    const { posts } = await socialApi.getFeed(null, { scope: 'trending', limit: 50 });
    const trades = posts.filter(({ postType }) => postType === 'trade');
    // Some leave out what led to the trade.
    const traced = trades.filter(({ tradeRef }) => tradeRef?.transactionHash);
    // More than half must carry a hash; otherwise the loop below could pass with hardly anything
    // to check.
    expect(traced.length).toBeGreaterThan(trades.length / 2);
    for (const { tradeRef, tradeCard, executedAt, createdAt } of traced) {
      const market = findMarket(sandbox, tradeRef?.conditionId ?? '');
      // The trade is searched in a window of one millisecond that ends at its time, and then by
      // its hash. With no such trade, made is undefined and the comparison below fails.
      const at = Date.parse(executedAt ?? createdAt);
      const made =
        market && tradesBetween(market, at - 1, at).find(({ id }) => id === tradeRef?.transactionHash);
      // The token id is the first outcome's even when the side is NO. The second outcome's token
      // has a field of its own, which may be null.
      expect({ ...tradeRef, price: tradeCard?.price }).toMatchObject({
        action: made?.side,
        price: made?.price,
        side: made?.outcome === 0 ? 'YES' : 'NO',
        tokenId: market?.tokenIds[0],
      });
      expect([market?.tokenIds[1], null]).toContain(tradeRef?.noTokenId);
    }
  });

  test('has every kind of post, and never says what an author hides', async () => {
    const kinds = new Set<string>();
    // The same feed is asked for with each size filter, because a filter could give away an amount
    // that the card itself hides.
    for (const size of ['all', 'under_100', '100_500', '500_plus']) {
      const { data } = await ask(`/api/v1/social/public/feed?scope=trending&limit=50&size=${size}`);
      for (const { tradeCard, positionAttachment, tradeRef, thesisType, product, marketRef } of data.posts) {
        for (const shown of [tradeCard, positionAttachment]) {
          // Fields with exact amounts are known by their prefix, so a new one is covered too,
          // provided that its name starts with "exact". They may be there only when the visibility
          // is "exact".
          const amounts = Object.keys(shown ?? {}).filter((name) => name.startsWith('exact'));
          if (shown && shown.sizeVisibility !== 'exact') expect(amounts).toEqual([]);
          // A range that is wider than the filter's would be narrowed by it.
          if (shown?.sizeVisibility === 'bucket' && size !== 'all')
            expect(shown.sizeBucket).not.toBe('$100-1k');
        }
        // A post about a game has to be filed under sports; the reverse is not asked for.
        if (marketRef.gameId !== null) expect(product).toBe('sports');
        for (const kind of [
          tradeCard?.sizeVisibility,
          tradeRef?.action,
          tradeRef?.side,
          product,
          thesisType,
        ]) {
          // Kinds are gathered over all four answers, as no single one has to hold every kind. A
          // missing value becomes the text "undefined", which does no harm since only the wanted
          // names are looked up.
          kinds.add(String(kind));
        }
      }
    }
    // The types of thesis are checked on all posts of the world, not just on the pages fetched
    // above.
    const types = new Set(postsOf(sandbox).map(({ thesisType }) => thesisType));
    expect([...types]).toEqual(expect.arrayContaining(['leaning_yes', 'leaning_no', 'context_only']));
    for (const kind of ['exact', 'bucket', 'hidden', 'BUY', 'SELL', 'YES', 'NO', 'sports', 'prediction']) {
      expect(kinds).toContain(kind);
    }
  });

  test('a decided market says so on its posts', async () => {
    // The post must be about a market that still trades, so that settling it is what changes the
    // answer.
    const post = postsOf(sandbox).find(({ market, trade }) => trade && isTrading(sandbox, market));
    if (!post) throw new Error('Nobody has posted');
    // Settling with 1 lets the second outcome win, hence outcomes[1] below.
    settleMarket(sandbox, post.market, 1);
    expect((await socialApi.getPost(null, post.id)).post.marketRef).toMatchObject({
      status: 'resolved',
      isTradable: false,
      winningOutcome: post.market.outcomes[1],
    });
  });
});

describe('a thesis', () => {
  // Key and note can vary while the rest stays the same, so the tests below differ only in what
  // they are about.
  const content = (idempotencyKey: string, commentary: string | null = 'Too low') =>
    ({ commentary, visibility: 'public', consent: true, idempotencyKey }) as const;

  test('needs a real fill, is published once, and is its author’s alone when it is private', async () => {
    const token = tokenOf(ADA);
    // A bid of 0.01 is meant to stay in the book unfilled, so the order exists but there is no
    // trade to write about.
    const resting = await buy(0.01, 'LIMIT');
    expect(await socialApi.getExecutionThesisContext(token, { orderId: resting })).toMatchObject({
      state: 'pending',
      source: null,
    });
    // 0.9 is above the ask that openMarket accepts, so this order fills. It is asked for by
    // orderHash, where the one before used orderId; the route takes either.
    const order = await buy(0.9, 'MARKET');
    const context = await socialApi.getExecutionThesisContext(token, { orderHash: order });
    expect(context).toMatchObject({ state: 'ready', thesis: { type: 'leaning_yes' } });
    const source = { kind: 'executed_trade', contextId: context.source?.contextId ?? '' } as const;

    const first = await socialApi.publishThesis(token, { source, ...content('a') });
    expect(first.created).toBe(true);
    // The same key with the same body repeats the first answer, including created: true, as an app
    // that lost the answer must learn that it did publish.
    expect(await socialApi.publishThesis(token, { source, ...content('a') })).toEqual(first);
    const { postId } = first;
    // A new key for the same trade finds the post that is there already and makes no second one.
    expect(await socialApi.publishThesis(token, { source, ...content('b') })).toEqual({
      postId,
      created: false,
    });
    // A new text under the old key must not look published.
    expect((await socialApi.publishThesis(token, { source, ...content('a', 'Other') })).created).toBe(false);
    // After four requests to publish there is still exactly one post by Ada.
    expect(postsOf(sandbox).filter(({ authorId }) => authorId === personOf(ADA).id)).toHaveLength(1);
    const { post } = await socialApi.getPost(tokenOf(BEN), postId);
    expect(post).toMatchObject({
      commentary: 'Too low',
      tradeRef: { action: 'BUY', side: 'YES' },
      tradeCard: { price: context.thesis?.entryPrice, sizeBucket: '<$100' },
    });

    // Ben may read the post while it is public, so he gets a 403. Once it is private he gets a
    // 404, like a visitor without an account, and the author's profile feed is empty for both.
    await expect(socialApi.updatePostVisibility(tokenOf(BEN), postId, 'private')).rejects.toMatchObject({
      status: 403,
    });
    await socialApi.updatePostVisibility(token, postId, 'private');
    for (const other of [null, tokenOf(BEN)]) {
      await expect(socialApi.getPost(other, postId)).rejects.toMatchObject({ status: 404 });
      const { posts } = await socialApi.getFeed(other, { scope: 'profile', profileId: profileOf(ADA) });
      expect(posts).toEqual([]);
    }
    // The author still reads the private post and may make it public again.
    expect((await socialApi.getPost(token, postId)).post.viewerActions.canEditVisibility).toBe(true);
  });

  test('on a market can carry the author’s own position, and no other', async () => {
    // Only Ada holds these shares. The reference to her position is made from its holder, so it
    // matches nothing of Ben's.
    const { market } = givePosition(sandbox, personOf(ADA).id, { shares: 500 });
    const { conditionId } = market;
    const context = await socialApi.getMarketThesisContext(tokenOf(ADA), { conditionId });
    const request = {
      source: { kind: 'market', conditionId },
      thesisType: 'leaning_no',
      ...content('a'),
      positionRef: context.position?.positionRef,
    } as const;
    // Ben sends Ada's reference, and the refusal has to come before anything is published.
    await expect(socialApi.publishThesis(tokenOf(BEN), request)).rejects.toMatchObject({ status: 404 });
    const { postId } = await socialApi.publishThesis(tokenOf(ADA), request);
    const { post } = await socialApi.getPost(null, postId);
    expect(post).toMatchObject({
      postType: 'market_thesis',
      thesisType: 'leaning_no',
      // Nothing was traded.
      ...{ tradeRef: null, tradeCard: null, executedAt: null },
    });
    // The position is shown as a range even though its exact size is known.
    expect(post.positionAttachment).toMatchObject({ sizeVisibility: 'bucket' });
    // The context now names the post, so the app can lead to it instead of offering a second
    // draft.
    expect(await socialApi.getMarketThesisContext(tokenOf(ADA), { conditionId })).toMatchObject({
      state: 'already_published',
      postId,
    });
  });
});

test('an order that was filled counts once as a tail of the post that it names', async () => {
  const id = postsOf(sandbox).find(({ trade }) => trade?.action === 'BUY')?.id ?? '';
  // Reads the post anew each time, since the count has to be compared before and after each order.
  const tailed = async () => (await socialApi.getPost(tokenOf(ADA), id)).post;
  const { author, metrics, viewerActions } = await tailed();
  const socialAttribution = { sourcePostId: id, sourceProfileId: author.id, action: 'tail' };
  // The resting order names the post too, but without a fill neither the count nor the viewer's
  // flag may change.
  await buy(0.01, 'LIMIT', { socialAttribution });
  expect(await tailed()).toMatchObject({ metrics, viewerActions });
  // buy submits the order twice, so a rise of exactly one also shows that the repeat is not
  // counted.
  await buy(0.9, 'MARKET', { socialAttribution });
  expect(await tailed()).toMatchObject({
    metrics: { tails: Number(metrics.tails) + 1 },
    viewerActions: { hasTailed: true },
  });
});

test('whom somebody follows fills their feed, wallets too, and a trade in both is the same one', async () => {
  const token = tokenOf(ADA);
  const { posts: latest } = await socialApi.getFeed(null, { scope: 'trending' });
  // The author comes from a post about a trade, because the test needs both a profile and a wallet
  // that has traded.
  const author = latest.find(({ postType }) => postType === 'trade')?.author;
  if (!author) throw new Error('Nobody has posted');
  const followed = await socialApi.followProfile(token, author.id);
  expect(followed).toMatchObject({
    viewerRelationship: { isFollowing: true },
    notificationPrompt: { type: 'following_trades' },
  });
  await socialApi.followExternalPolymarketTrader(token, author.walletAddress);
  // Only one of the two alerts is sent; the other must stay off, as the list below shows.
  await socialApi.updateExternalPolymarketFollowPreferences(token, author.walletAddress, {
    alertOnActivity: true,
  });
  expect(await socialApi.listExternalPolymarketFollowingLeaderboard(token)).toMatchObject([
    { walletAddress: author.walletAddress, alerts: { activity: true, resolution: false } },
  ]);
  const { posts } = await socialApi.getFeed(token, { scope: 'following', limit: 50 });
  // Comparing sets allows any number of posts, but from this author alone; an empty feed would
  // fail.
  expect(new Set(posts.map((post) => post.author.id))).toEqual(new Set([author.id]));
  const { activities } = await socialApi.listExternalPolymarketActivity(token, {
    limit: 50,
    perWalletLimit: 50,
  });
  // The trade of a post must also be among the wallet's activities, under the same transaction
  // hash. Both limits are raised to 50 so that it is not cut off.
  const hashes = activities.map(({ transactionHash }) => transactionHash);
  expect(hashes).toContain(
    posts.find(({ tradeRef }) => tradeRef?.transactionHash)?.tradeRef?.transactionHash,
  );

  // Only the profile is unfollowed. The wallet is still followed, yet the feed has to be empty.
  await socialApi.unfollowProfile(token, author.id);
  expect((await socialApi.getFeed(token, { scope: 'following' })).posts).toEqual([]);
  // Nobody can follow their own profile.
  await expect(socialApi.followProfile(token, profileOf(ADA))).rejects.toMatchObject({ status: 409 });
});

test('the board of traders is cut from one snapshot, warms up, and tells what the public record says', async () => {
  const page = (offset: number) =>
    socialApi.getNuvraTraderLeaderboard(null, { timePeriod: 'WEEK', orderBy: 'PNL', limit: 50, offset });
  const pages = [await page(0), await page(50)];
  // A minute passes before the third page. It must still come from the same snapshot, or ranks
  // could repeat or be left out between pages.
  now += 60_000;
  pages.push(await page(100));
  const entries = pages.flatMap((one) => one.entries);
  // The null tells the app to stop: the third page is the last.
  expect(pages.map(({ nextOffset }) => nextOffset)).toEqual([50, 100, null]);
  expect(new Set(pages.map(({ observedAt }) => observedAt)).size).toBe(1);
  // Ranks run from 1 without a gap or a tie over all pages, and each member of the crowd appears
  // once.
  expect(entries.map(({ rank }) => rank)).toEqual(entries.map((_, index) => index + 1));
  expect(new Set(entries.map(({ profile }) => profile.id)).size).toBe(crowdMembers().length);

  // The first trader is picked before the new snapshot and found again by id after it, as the rank
  // may have changed in between.
  const [first] = (await page(0)).entries;
  await pull('/boards/snapshot', {});
  expect((await page(50)).observedAt).not.toBe(pages[0]?.observedAt);
  // The board's WEEK and the record's 7D must give the same profit. The board is read from the
  // fresh snapshot, so that both speak of the same time.
  const record = await socialApi.getPolymarketPublicRecord(first?.profile.walletAddress ?? '', '7D');
  const best = (await page(0)).entries.find(({ profile }) => profile.id === first?.profile.id);
  expect(record.metrics.publicNetPnl.value).toBe(best?.pnlUsd);

  // While it warms up, the board answers with no entries rather than with an error.
  await pull('/boards', { state: 'warming' });
  expect(await page(0)).toMatchObject({ state: 'warming', entries: [] });
});

test('the board of analysts knows whether its viewer is ranked, still qualifying, or left out', async () => {
  // Returns only the viewer's own standing, with bots left in or left out.
  const standing = async (excludeBots: boolean) =>
    (
      await socialApi.getAnalystLeaderboard(tokenOf(ADA), {
        timeframe: 'ALL',
        category: 'OVERALL',
        excludeBots,
      })
    ).viewer;
  expect(await standing(false)).toMatchObject({ state: 'qualifying', rank: null, progressPercentage: 0 });
  // The past calls take Ada from qualifying to ranked. Her rank depends on the crowd, so any
  // number will do.
  givePastCalls(sandbox, personOf(ADA).id);
  expect(await standing(true)).toMatchObject({ state: 'ranked', rank: expect.any(Number) });
  await pull('/flagged-bots', { email: ADA });
  // A flagged person keeps a rank on the full board and is left out only when bots are.
  expect([(await standing(false))?.state, (await standing(true))?.state]).toEqual(['ranked', 'excluded']);
});

test('a counter-signal waits for its review, and is kept once', async () => {
  const [catalyst] = (await socialApi.getCatalysts(null)).catalysts;
  const source = {
    catalystId: catalyst?.id ?? '',
    sourceUrl: 'https://example.com/poll',
    sourcePublishedAt: `${new Date(now).toISOString().slice(0, 10)}T00:00:00.000Z`,
    sourceFact: 'The newest poll sees both at the same level.',
    relevance: 'The move rests on an older poll.',
  };
  const submit = (changes: Partial<typeof source> = {}) =>
    socialApi.submitCounterSignal(tokenOf(ADA), { ...source, ...changes });
  // The first one is accepted; the same again is a conflict. The two after it each change one
  // field, so the refusal can only be due to that field.
  await submit();
  await expect(submit()).rejects.toMatchObject({ status: 409 });
  await expect(submit({ catalystId: 'abc:1' })).rejects.toMatchObject({ status: 404 });
  await expect(submit({ sourceFact: 'It is certain to happen, they say.' })).rejects.toMatchObject({
    status: 400,
  });
  const progress = () => socialApi.getSocialXpProgress(tokenOf(ADA));
  // One of four attempts was accepted, so the three refused ones must not count as pending.
  expect(await progress()).toMatchObject({ pendingCounterSignals: 1 });
  await pull('/counter-signals/approve', { email: ADA });
  const { socialXp, milestones } = await progress();
  // The total has to equal the sum of the completed milestones, so points cannot come from
  // anywhere else.
  expect(milestones.filter(({ complete }) => complete).reduce((sum, { xp }) => sum + Number(xp), 0)).toBe(
    socialXp,
  );
  expect(milestones.find(({ key }) => key === 'approved_counter_signal')?.complete).toBe(true);
});
