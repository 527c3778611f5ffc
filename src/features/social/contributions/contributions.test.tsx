import { postsOf } from '@sandbox/world/social/posts.ts';
import { renderApp } from '@test/renderApp';
import { startTestApp } from '@test/testApp';
import { act, fireEvent, screen, waitFor } from '@testing-library/react';
import * as analytics from '@/core/analytics/trackers/socialViews';
import { queryClient } from '@/core/query';
import { SocialContributionsScreen } from './SocialContributionsScreen';

afterEach(() => jest.restoreAllMocks());

const XP = '/api/v1/social/xp/progress';
const readAgain = () => act(() => queryClient.refetchQueries({ queryKey: ['social', 'xp'] }));

test('progress is reported when it changes, and stays when a refresh fails', async () => {
  const report = jest.spyOn(analytics, 'trackSocialXpProgressViewed');
  const { sandbox, person } = await startTestApp();
  sandbox.faults.add({ kind: 'error', path: XP, status: 400 });
  await renderApp(<SocialContributionsScreen />, { path: '/social/contributions' });
  fireEvent.click(await screen.findByText('Try again', {}, { timeout: 5000 }));
  const thesis = await screen.findByTestId('social.xp.milestone.first_consented_thesis');
  expect(thesis).toHaveTextContent(/0 \/ 1\+50 XP$/);
  await readAgain();

  const [post] = postsOf(sandbox);
  if (post) post.authorId = person.id;
  await readAgain();
  await waitFor(() => expect(thesis).toHaveTextContent(/1 \/ 1/));
  sandbox.faults.add({ kind: 'error', path: XP, status: 400 });
  await readAgain();
  expect(screen.getByTestId('social.xp.summary')).toHaveTextContent(/Social XP50/);
  expect(report.mock.calls.map(([{ state, completeCount }]) => [state, completeCount])).toEqual([
    ['error', 0],
    ['loaded', 0],
    ['loaded', 1],
  ]);
});

test('a guest is asked to sign in, and nothing is asked of the backend', async () => {
  await startTestApp({ user: 'guest' });
  const requests = jest.spyOn(globalThis, 'fetch');
  await renderApp(<SocialContributionsScreen />, { path: '/social/contributions' });
  await screen.findByTestId('social.xp.guest');
  const asked = requests.mock.calls.map(([url]) => String(url));
  expect(asked.filter((url) => url.includes(XP))).toEqual([]);
});
