import { metricsOf } from '@sandbox/world/social/postCounts.ts';
import { findPost, postsOf } from '@sandbox/world/social/posts.ts';
import { renderAppHook } from '@test/renderAppHook';
import { startTestApp } from '@test/testApp';
import { act, waitFor } from '@testing-library/react';
import { queryClient } from '@/core/query';
import { socialQueryKeys } from '@/core/social/socialQueryKeys';
import { useReactToSocialPost, useShareSocialPost } from './usePostMutations';
import { useSocialPost } from './useSocialPost';

async function openPost() {
  const app = await startTestApp();
  const [first] = postsOf(app.sandbox);
  const postId = first?.id ?? '';
  const { result } = await renderAppHook(() => ({
    post: useSocialPost(postId).data?.post,
    react: useReactToSocialPost(),
    share: useShareSocialPost(),
  }));
  await waitFor(() => expect(result.current.post?.id).toBe(postId));
  const counts = () => {
    const post = findPost(app.sandbox, postId);
    if (!post) throw new Error('The post is gone');
    return metricsOf(app.sandbox, post);
  };
  return { app, postId, result, counts };
}

test('a reaction shows on the post’s page', async () => {
  const { postId, result, counts } = await openPost();
  const before = counts().reactions.helpful;
  await act(() => result.current.react.mutateAsync({ postId, payload: { reaction: 'helpful', op: 'add' } }));
  await waitFor(() =>
    expect(result.current.post).toMatchObject({
      viewerActions: { reaction: 'helpful' },
      metrics: { reactions: { helpful: before + 1 } },
    }),
  );
});

test('a change whose answers are lost shows as it stands', async () => {
  const { app, postId, result } = await openPost();
  app.sandbox.faults.add({ kind: 'lose-answer', path: /\/reaction$/, times: 2 });
  const payload = { reaction: 'helpful', op: 'add' } as const;
  await act(() => expect(result.current.react.mutateAsync({ postId, payload })).rejects.toThrow());
  await waitFor(() => expect(result.current.post?.viewerActions.reaction).toBe('helpful'));
});

test('a share whose answer is lost counts once, and is no failure', async () => {
  const { app, postId, result, counts } = await openPost();
  const before = counts().shares;
  app.sandbox.faults.add({ kind: 'lose-answer', path: /\/shares$/ });
  const share = async () => await act(() => result.current.share.mutateAsync({ postId }));
  await share();
  await waitFor(() => expect(result.current.post?.metrics.shares).toBe(before + 1));
  expect(counts().shares).toBe(before + 1);

  app.sandbox.faults.add({ kind: 'error', path: /\/shares$/, status: 403 });
  await expect(share()).rejects.toMatchObject({
    status: 403,
  });
});

test('a late answer of one person does not reach the next', async () => {
  const { app, postId, result } = await openPost();
  app.sandbox.faults.add({ kind: 'late', path: /\/reaction$/, delayMs: 300 });
  let done: Promise<unknown> | undefined;
  await act(async () => {
    done = result.current.react
      .mutateAsync({ postId, payload: { reaction: 'challenge', op: 'add' } })
      .catch(() => undefined);
  });
  await act(async () => {
    await app.signOut();
    await app.signIn('ben@example.com');
  });
  await act(async () => done);
  const seen = queryClient.getQueryData(socialQueryKeys.post(postId, String(app.person.id)));
  expect(seen).not.toMatchObject({ post: { viewerActions: { reaction: 'challenge' } } });
});
