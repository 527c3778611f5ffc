import type { Sandbox } from '@sandbox/sandbox.ts';
import { isTrading } from '@sandbox/world/markets/world.ts';
import { metricsOf } from '@sandbox/world/social/postCounts.ts';
import type { Post } from '@sandbox/world/social/postModel.ts';
import { findPost, postsOf, publishPost } from '@sandbox/world/social/posts.ts';
import { renderApp } from '@test/renderApp';
import { startTestApp } from '@test/testApp';
import { act, fireEvent, screen, waitFor } from '@testing-library/react';
import { queryClient } from '@/core/query';
import { usePredictionBuyInputActionStore } from '@/features/trade/predictionBuy';
import { setAppLanguage } from '@/ui/language';
import { socialPost } from '../postSample.fixture';
import { useSocialPost } from '../useSocialPost';
import { PickLine } from './PickLine';
import { SocialFeedCard } from './SocialFeedCard';

afterEach(() => jest.restoreAllMocks());

function ShownPost({ id, isActive }: { id: string; isActive?: boolean }) {
  const { data } = useSocialPost(id);
  return data ? <SocialFeedCard post={data.post} isActive={isActive} /> : null;
}

function findTrade(sandbox: Sandbox, { action, outcome }: { action: 'BUY' | 'SELL'; outcome: 0 | 1 }): Post {
  const found = postsOf(sandbox).find(
    (post) => post.trade?.action === action && post.outcome === outcome && isTrading(sandbox, post.market),
  );
  if (!found) throw new Error(`Nobody has posted a ${action} of this kind`);
  return found;
}

const part = (name: string) => screen.findByTestId(`social.feed.post.${name}`);
const press = async (name: string) => fireEvent.click(await part(name));
const lastBuy = () => [...usePredictionBuyInputActionStore.getState().payloads.values()].at(-1);

test('a NO post is tailed with its own token, and each stance reaches the server', async () => {
  const { sandbox } = await startTestApp();
  const post = findTrade(sandbox, { action: 'BUY', outcome: 1 });
  await renderApp(<ShownPost id={post.id} />);
  fireEvent.click(await screen.findByTestId('social.reaction.helpful'));
  const before = metricsOf(sandbox, post).reactions.helpful;
  await waitFor(() => expect(metricsOf(sandbox, post).reactions.helpful).toBe(before + 1));

  await press('tail');
  const [yes, no] = post.market.tokenIds;
  expect(lastBuy()).toMatchObject({
    tokenId: no,
    side: 'NO',
    outcome: { tokenId: yes, noTokenId: no },
    socialAttribution: { sourcePostId: post.id, action: 'tail' },
  });
});

test('a sale opens what was said about it, and can’t be tailed', async () => {
  const { sandbox } = await startTestApp({ user: 'guest' });
  const post = findTrade(sandbox, { action: 'SELL', outcome: 0 });
  const { pathname } = await renderApp(<ShownPost id={post.id} />);
  expect(await part('pick')).toHaveTextContent(/^Sold/);
  expect(screen.queryByTestId('social.feed.post.tail')).toBeNull();
  const sale = await part('sale');
  await waitFor(() => {
    // What was just opened by the test before may still keep others from opening.
    fireEvent.click(sale);
    expect(pathname()).toBe(`/prediction/social/post/${post.id}`);
  });
});

test('the outcome and the amount stand where the language puts them', async () => {
  await startTestApp();
  await setAppLanguage('tr');
  await renderApp(<PickLine post={socialPost()} outcome="Yes" result={null} sideColor="green" />);
  expect(await part('pick')).toHaveTextContent('Yesalındı');
  await act(() => setAppLanguage('en'));
});

const attached = { sizeVisibility: 'bucket', sizeBucket: '$100-1k' };
const thesis = { postType: 'market_thesis', thesisType: 'leaning_yes' } as const;
test.each([
  ['a trade', {}],
  ['a thesis', { ...thesis, tradeCard: null, tradeRef: null }],
  ['a thesis that shows a price', thesis],
])('the position that was attached to %s is told once', async (_, changes) => {
  await startTestApp({ user: 'guest' });
  const post = socialPost({ ...changes, positionAttachment: attached });
  await renderApp(<SocialFeedCard post={post} isActive={false} />);
  const card = await screen.findByTestId('social.feed.post');
  expect(card.textContent?.match(/Position ?\$100-1k/g)).toHaveLength(1);
});

test('a guest who tails is asked to sign in, and nothing else happens', async () => {
  const { sandbox } = await startTestApp({ user: 'guest' });
  const buys = usePredictionBuyInputActionStore.getState().payloads.size;
  await renderApp(<ShownPost id={findTrade(sandbox, { action: 'BUY', outcome: 0 }).id} />);
  await press('tail');
  await screen.findAllByText(/trade this pick/i);
  expect(usePredictionBuyInputActionStore.getState().payloads.size).toBe(buys);
});

test('a card that is scrolled away asks for nothing about its market', async () => {
  const { sandbox } = await startTestApp({ user: 'guest' });
  await renderApp(<ShownPost id={findTrade(sandbox, { action: 'BUY', outcome: 0 }).id} isActive={false} />);
  await part('profile');
  const isAsked = ({ queryKey, state }: { queryKey: readonly unknown[]; state: { fetchStatus: string } }) =>
    /^(social-feed|sports)/.test(String(queryKey[0])) && state.fetchStatus !== 'idle';
  expect(queryClient.getQueryCache().findAll({ predicate: isAsked })).toEqual([]);
});

test('authors write a note on their post and make it private', async () => {
  const { sandbox, person } = await startTestApp();
  const { id: _, ...draft } = findTrade(sandbox, { action: 'BUY', outcome: 0 });
  const own = { ...draft, authorId: person.id, source: 'trade/own', commentary: null };
  const { post } = publishPost(sandbox, own);
  await renderApp(<ShownPost id={post.id} />);
  expect(await part('profile')).toBeVisible();
  expect(screen.queryByTestId('social.feed.post.follow')).toBeNull();
  // Nobody tails themselves.
  expect(screen.queryByTestId('social.feed.post.tail')).toBeNull();

  const choose = async (name: string) => {
    const trigger = await part('options');
    fireEvent.click(trigger);
    fireEvent.click(await screen.findByRole('menuitem', { name }));
  };
  await choose('Add note');
  const [field] = await screen.findAllByTestId('social-commentary.text');
  if (!field) throw new Error('The page has no field');
  fireEvent.change(field, { target: { value: 'x'.repeat(280) } });
  expect(screen.getAllByText('280/280')).not.toHaveLength(0);
  fireEvent.click(screen.getAllByTestId('social-commentary.save')[0] as HTMLElement);
  await waitFor(() => expect(findPost(sandbox, post.id)?.commentary).toHaveLength(280));

  const confirm = jest.spyOn(window, 'confirm').mockReturnValueOnce(false).mockReturnValue(true);
  await choose('Make post private');
  await waitFor(() => expect(confirm).toHaveBeenCalledTimes(1));
  expect(findPost(sandbox, post.id)?.visibility).toBe('public');
  await choose('Make post private');
  await waitFor(() => expect(findPost(sandbox, post.id)?.visibility).toBe('private'));
  await screen.findByText(/· Private$/);
});
