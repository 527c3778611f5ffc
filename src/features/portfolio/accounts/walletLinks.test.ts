/*
 * Tests the wallet client in two ways. The first test runs it against the sandbox backend with
 * real proofs, following challenge, signature, link and unlink across two people. The second
 * replaces `fetch`, to look at the requests themselves and at answers that are hard to provoke,
 * such as refusals and a request that hangs.
 */
import { walletLinksOf } from '@sandbox/services/linkedAccounts/walletLinks.ts';
import { startTestApp } from '@test/testApp';
import { env } from '@/core/sdk/environment';
import { getAccessToken } from '@/core/session';
import { createImportedWalletProof } from './importedWalletProof';
import { createLinkedWalletApi } from './walletLinks';

const api = createLinkedWalletApi(getAccessToken);
const KEY = `0x${'1f'.repeat(32)}`;
const PHRASE = `${'abandon '.repeat(11)}about`;

// Runs after a failed test too, so a replaced `fetch` or a stopped clock does not reach the next
// one.
afterEach(() => {
  jest.restoreAllMocks();
  jest.useRealTimers();
});

test('a wallet is linked by a proof that holds once, for one person, and is unlinked by its id', async () => {
  const app = await startTestApp();
  const key = await createImportedWalletProof({ kind: 'private_key', value: KEY });
  const phrase = await createImportedWalletProof({ kind: 'seed_phrase', value: PHRASE });
  const ask = () => api.challenge(phrase.address, phrase.solanaAddress);

  // This challenge stays unused while the wrong proofs below spend challenges of their own, so it
  // can still be linked afterwards.
  const challenge = await ask();
  const proof = await phrase.sign(challenge.message);
  // The first proof lacks the Solana signature. In the second, the private key's answer has only
  // `signature`, so the spread replaces the Ethereum signature and leaves the phrase's Solana
  // signature in place.
  for (const wrong of [
    { signature: proof.signature },
    { ...proof, ...(await key.sign(challenge.message)) },
  ]) {
    const { challengeId, message } = await ask();
    expect(message).not.toBe(challenge.message);
    await expect(api.link(challengeId, wrong)).rejects.toThrow('The wallet signature is not valid.');
  }
  const wallet = await api.link(challenge.challengeId, proof);
  await expect(api.link(challenge.challengeId, proof)).rejects.toMatchObject({ status: 409 });
  expect(await api.list()).toEqual([wallet]);

  // The challenge is asked for and signed by one person but sent after another has signed in, so
  // only the session differs.
  const plain = await api.challenge(key.address);
  const plainProof = await key.sign(plain.message);
  await app.signOut();
  await app.signIn('ben@example.com');
  await expect(api.link(plain.challengeId, plainProof)).rejects.toThrow('expired');
  expect(await api.list()).toEqual([]);
  await app.signOut();
  const ada = await app.signIn();
  await api.unlink(wallet.accountId);
  expect(walletLinksOf(app.sandbox, ada.id)).toEqual([]);
});

test('requests have the agreed form, and failures the backend’s words', async () => {
  const apiWith = createLinkedWalletApi(async () => 'token');
  const fetched = jest.spyOn(globalThis, 'fetch');
  // Each answer serves one request and needs its own `Response`, because a body can be read only
  // once.
  const answer = (body: unknown, status = 200) =>
    fetched.mockResolvedValueOnce(new Response(JSON.stringify(body), { status }));
  const { API_URL } = env;
  try {
    env.API_URL = 'https://host/api//';
    answer({});
    await apiWith.unlink('a/b? c');
  } finally {
    // `env` is a shared object and restoring mocks does not undo an assignment, so the address is
    // put back even when the request fails.
    env.API_URL = API_URL;
  }
  const [url, init] = fetched.mock.calls[0] ?? [];
  // The trailing slashes of the base are cut, and the slash, question mark and space of the id are
  // escaped, so the id stays a single path segment.
  expect([url, init?.method]).toEqual(['https://host/api/wallet-links/a%2Fb%3F%20c', 'DELETE']);

  answer({ challengeId: 'c', message: 'm', userId: '7', address: KEY });
  await apiWith.challenge(KEY);
  // `solanaAddress` is undefined here, and `JSON.stringify` leaves such a field out.
  expect(fetched.mock.calls[1]?.[1]?.body).toBe(JSON.stringify({ address: KEY }));

  const unavailable = 'Wallet linking is temporarily unavailable.';
  for (const [body, message] of [
    [{ error: 'Too many wallets.' }, 'Too many wallets.'],
    [{ error: { message: 'hidden' } }, unavailable],
  ] as const) {
    answer(body, 401);
    await expect(apiWith.list()).rejects.toMatchObject({ message, status: 401 });
  }
  // Sent with status 200: the false `success` alone makes it a refusal, which the client reports
  // as 400.
  answer({ success: false, error: 'This wallet pays for an open order.' });
  await expect(apiWith.unlink('a')).rejects.toMatchObject({
    message: 'This wallet pays for an open order.',
    status: 400,
  });
  fetched.mockClear();
  await expect(createLinkedWalletApi(async () => null).list()).rejects.toThrow('Sign in with MPC');
  expect(fetched).not.toHaveBeenCalled();

  jest.useFakeTimers();
  // Never answers by itself; it rejects only when the client's time limit aborts the signal.
  fetched.mockImplementationOnce(
    (_, options) =>
      new Promise((_resolve, reject) => {
        options?.signal?.addEventListener('abort', () => reject(options.signal?.reason));
      }),
  );
  // The expectation is attached before the clock moves, so the rejection already has a handler
  // when the 20 seconds are over.
  const late = expect(apiWith.list()).rejects.toMatchObject({ name: 'AbortError' });
  await jest.advanceTimersByTimeAsync(20_000);
  await late;
});
