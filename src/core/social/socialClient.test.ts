/*
 * Runs the social client against a stubbed `fetch` and, for the account cases, inside the test
 * app. The tables fix which answers resolve and with what, which reject, and whether a rejection
 * counts as a refusal or leaves the outcome unknown. The later tests look at what goes out: the
 * authorization header, the built URLs, and the token's tie to the person who asked for it.
 */
import { startTestApp } from '@test/testApp';
import { signOut } from '@/core/session';
import {
  getSocialAccessToken,
  isSocialAnswerLost,
  requestSocial,
  requireSocialToken,
  SocialRequestError,
  socialApi,
} from './socialClient';

const answerWith = (status: number, body: string | null) => {
  // A new Response is made for each call, because a body can be read only once and some tests send
  // several requests through one stub.
  const send = jest.fn<Promise<Response>, [string, RequestInit]>(async () => new Response(body, { status }));
  jest.spyOn(globalThis, 'fetch').mockImplementation(send as typeof fetch);
  return send;
};
afterEach(() => jest.restoreAllMocks());

// With `data` null the whole envelope comes back, since `body.data ?? parsed` falls through to the
// parsed answer. The 204 row has a null body because Response refuses to be built with a text for
// that status; its empty text ends as `{}`.
test.each([
  [200, '{"success":true,"data":{"a":1}}', { a: 1 }],
  [200, '{"success":true,"data":null}', { success: true, data: null }],
  [200, '{"posts":[]}', { posts: [] }],
  [204, null, {}],
])('%i %s is a success', async (status, body, result) => {
  answerWith(status, body);
  expect(await requestSocial('/api/v1/x', null)).toEqual(result);
});

// The last column is what `isSocialAnswerLost` makes of the error. `success: false` counts as a
// refusal only below status 400, so the same body is refused with 200 but unknown with 500. In the
// 409 row `error` wins over `message`.
test.each([
  [200, '{"success":false}', 'Social request was unsuccessful', 'refused'],
  [200, '{"success":false,"message":"Too late"}', 'Too late', 'refused'],
  // The login page of a public network.
  [200, '<html>Welcome to our Wi-Fi</html>', 'Social request was unsuccessful', 'unknown'],
  [409, '{"error":"Changed elsewhere","message":"No"}', 'Changed elsewhere', 'refused'],
  [500, '{"success":false}', 'Social request failed (500)', 'unknown'],
  [502, '<html></html>', 'Social request failed (502)', 'unknown'],
])('%i %s is a failure', async (status, body, message, outcome) => {
  answerWith(status, body);
  // Turns the rejection into a value, so that several checks can look at the same error. If the
  // call resolved, its result would land here and fail the class check.
  const failure = await requestSocial('/api/v1/x', null).catch((error: unknown) => error);
  expect(failure).toBeInstanceOf(SocialRequestError);
  const details = body.startsWith('{') ? JSON.parse(body) : {};
  expect(failure).toMatchObject({ message, status, details });
  expect(isSocialAnswerLost(failure) ? 'unknown' : 'refused').toBe(outcome);
});

test('the caller’s own headers win, and without a token none is sent', async () => {
  const send = answerWith(200, '{}');
  await requestSocial('/api/v1/x?a=b', null);
  await requestSocial('/api/v1/x', 'token');
  await requestSocial('/api/v1/x', 'token', { method: 'POST', headers: { authorization: 'Other' } });
  // Reading through Headers makes the lookup independent of case, so the lower-case
  // `authorization` of the third call is found too.
  const sent = send.mock.calls.map(([url, { headers }]) => [url, new Headers(headers).get('authorization')]);
  expect(sent).toEqual([
    ['http://localhost:8787/api/v1/x?a=b', null],
    ['http://localhost:8787/api/v1/x', 'Bearer token'],
    ['http://localhost:8787/api/v1/x', 'Other'],
  ]);
});

test('only what is known goes into a query, and an id is one part of its path', async () => {
  const send = answerWith(200, '{}');
  // The stub's `{}` lacks fields such as `post`, so a schema may reject it. Only the URLs matter
  // here.
  const ignore = () => undefined;
  await socialApi.getFeed(null, { scope: 'trending', cursor: '' }).catch(ignore);
  await socialApi
    .getFeed(null, { scope: 'profile', profileId: 'a', cursor: 'c&d', size: '500_plus' })
    .catch(ignore);
  await socialApi.getExecutionThesisContext(null, {}).catch(ignore);
  await socialApi.getPost(null, '../me?x').catch(ignore);
  expect(send.mock.calls.map(([url]) => url.replace('http://localhost:8787/api/v1/social/', ''))).toEqual([
    'public/feed?scope=trending&limit=20',
    'public/feed?scope=profile&limit=20&cursor=c%26d&profileId=a&size=500_plus',
    'theses/execution-context?',
    'public/posts/..%2Fme%3Fx',
  ]);
});

test('what needs an account is refused without one', async () => {
  await startTestApp({ user: 'guest' });
  await expect(requireSocialToken()).rejects.toMatchObject({ status: 401 });
});

test('what one person asks for is not sent with the next one’s token', async () => {
  const app = await startTestApp();
  // Not awaited on purpose: the sign-out has to happen while the token is still being fetched, or
  // there would be no change of owner to notice.
  const asked = getSocialAccessToken();
  await signOut();
  await expect(asked).rejects.toThrow('changed');
  await app.signIn('ben@example.com');
  expect(await getSocialAccessToken()).toEqual(expect.any(String));
});
