import { chatSteering } from '@sandbox/services/chat/steering.ts';
import { postsOf } from '@sandbox/world/social/posts.ts';
import { renderApp } from '@test/renderApp';
import { startTestApp } from '@test/testApp';
import { act, fireEvent, screen, waitFor } from '@testing-library/react';
import * as tracking from '@/core/analytics/track';
import { queryClient } from '@/core/query';
import { socialPost } from '../postSample.fixture';
import { SocialPostDetailScreen } from './SocialPostDetailScreen';
import { SocialTradeComposerBar } from './SocialTradeComposerBar';

afterEach(() => jest.restoreAllMocks());

const sale = { action: 'SELL' } as const;
const own = { isSelf: true, isFollowing: false };
test.each([
  ['a price in parts', { tradeCard: { price: 0.625 } }, 'Yes · Entry 63¢', 'Tail'],
  ['a price in cents', { tradeCard: { price: 63 } }, 'Yes · Entry 63¢', 'Tail'],
  ['too high a price', { tradeCard: { price: 150 } }, 'Yes · Entry 100¢', 'Tail'],
  ['a thesis', { postType: 'market_thesis' }, 'Thesis · 40¢', 'Tail'],
  [
    'a thesis that shows no price',
    { postType: 'market_thesis', thesisType: 'leaning_no' as const, tradeCard: null, tradeRef: null },
    'Leaning No',
    '',
  ],
  ['a sale', { tradeRef: sale }, 'Yes · Sold 40¢', 'Trader history'],
  ['an old sale', { tradeRef: sale, marketRef: { isResolved: true } }, 'Yes · Sold 40¢', 'Trader history'],
  ['a tailed post', { viewerActions: { hasTailed: true } }, 'Yes · Entry 40¢', 'Trade again'],
  ['one’s own post', { author: { viewerRelationship: own } }, 'Yes · Entry 40¢', ''],
  ['no trade', { tradeCard: null, tradeRef: null }, 'Context only', ''],
  ['a closed market', { marketRef: { status: 'closed' } }, 'Yes · Entry 40¢', 'Market closed'],
  ['context', { thesisType: 'context_only' as const }, 'Yes · Entry 40¢', 'Trading unavailable'],
])('the bar of %s', async (_name, changes, entry, control) => {
  const nothing = () => undefined;
  const post = socialPost(changes);
  await renderApp(<SocialTradeComposerBar post={post} onTailPress={nothing} onHistoryPress={nothing} />, {
    user: 'guest',
  });
  const bar = screen.getByTestId('social-post.tail-bar');
  expect(bar.textContent).toBe(`${entry}${post.marketRef.title}${control}`);
});

const open = (postId: string, query = '') =>
  renderApp(<SocialPostDetailScreen />, {
    path: `/prediction/social/post/${postId}${query}`,
    route: 'prediction/social/[...page]',
  });
const readAgain = () => act(() => queryClient.refetchQueries({ queryKey: ['social', 'post'] }));

test('a post stays when a refresh fails, and goes when its author hides it', async () => {
  const { sandbox } = await startTestApp();
  const track = jest.spyOn(tracking, 'track');
  const [post] = postsOf(sandbox);
  if (!post) throw new Error('Nobody has written anything');
  await open(post.id, '?entry=feed_post');
  await screen.findByTestId('social-post.tail-bar');
  const write = await screen.findByPlaceholderText('Reply to this trade…');
  fireEvent.change(write, { target: { value: 'Half a thought' } });

  const path = `/api/v1/social/public/posts/${post.id}`;
  sandbox.faults.add({ kind: 'error', path, status: 400 });
  await readAgain();
  expect(screen.getByPlaceholderText('Reply to this trade…')).toHaveValue('Half a thought');

  post.visibility = 'private';
  await readAgain();
  expect(await screen.findByTestId('social.post.error')).toHaveTextContent('Post unavailable');
  post.visibility = 'public';
  fireEvent.click(screen.getByText('Try again'));
  await screen.findByTestId('social-post.tail-bar');
  const openings = track.mock.calls.filter(([event]) => event === 'social_discussion_opened');
  expect(openings).toEqual([[expect.anything(), expect.objectContaining({ source: 'feed_post' })]]);
});

test('a reply counts once it has arrived', async () => {
  const { sandbox } = await startTestApp({ sockets: true });
  const [post] = postsOf(sandbox);
  if (!post) throw new Error('Nobody has written anything');
  await open(post.id);
  const reply = async (text: string) => {
    fireEvent.change(await screen.findByTestId('chat.composer.text'), { target: { value: text } });
    fireEvent.click(screen.getByTestId('chat.composer.send'));
  };
  chatSteering(sandbox).mishaps.push('rejection');
  await reply('Refused');
  await screen.findByTestId('chat.message.failed');
  expect(screen.getByTestId('social.post.replies')).toHaveTextContent('Replies 0');
  await reply('Welcome');
  await waitFor(() => expect(screen.getByTestId('social.post.replies')).toHaveTextContent('Replies 1'));
});

test('a damaged link opens no discussion', async () => {
  await startTestApp();
  const requests = jest.spyOn(globalThis, 'fetch');
  await open('..%2F..%2Fme');
  await screen.findByTestId('social.post.error');
  expect(requests.mock.calls.map(([url]) => url)).toContainEqual(expect.stringMatching(/%2F\.\.%2Fme$/));
  expect(screen.queryByTestId('chat.room')).toBeNull();
});
