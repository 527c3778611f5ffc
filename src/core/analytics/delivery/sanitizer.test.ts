import { sanitizeAnalyticsProperties as sanitize } from './sanitizer';

const solanaAddress = '7xKXtg2CW87d97TXJSDpbD5jBkheTqA83TZRuJosgAsU';
const evmAddress = '0x52908400098527886E0F7030069857D2E4169EE7';
const seedWords = 'legal winner thank year wave sausage worth useful legal winner thank yellow';
const secretKey = '4c0883a69102937d6231471b5dbb6204fe5129617082792ae468d01a3f362318';
const solanaSecretKey = '5'.repeat(88);
const token = 'eyJhbGciOiJIUzI1NiJ9.eyJzdWIiOiIxIn0.dBjftJeZ4CVP';

test.each([
  ['an access token', token],
  ['a token inside a sentence', `refused ${token} twice`],
  ['a bearer header', 'Bearer 81f2c1'],
  ['an e-mail address', 'sent to ada@example.com'],
  ['a Solana address', solanaAddress],
  ['an EVM address inside a text', `to ${evmAddress}!`],
  ['a private key', secretKey],
  ['a Solana secret key', solanaSecretKey],
  ['seed words', seedWords],
  ['a link with a ticket', 'https://pay.example.com/checkout?ticket=8812'],
  ['a link of the app with a code', 'nuvra://oauth#code=8812'],
  ['a path with a ticket', '/live?ticket=8812'],
])('%s never leaves', (_name, secret) => {
  expect(sanitize({ detail: secret, list: [secret], inner: { detail: secret } })).toEqual({
    detail: '[redacted]',
    list: ['[redacted]'],
    inner: { detail: '[redacted]' },
  });
});

test('keys that name something private are dropped, however they are written', () => {
  const named =
    'email Email userEmail phone name firstName last_name username password otp code PIN mnemonic seedPhrase ' +
    'privateKey secret authorization accessToken refresh_token idToken token address walletAddress ' +
    'recipient_address query prompt message error stack url body content text userId profile_id postId room_id';
  const properties = Object.fromEntries(named.split(' ').map((key) => [key, 'x']));
  expect(sanitize(properties)).toEqual({});
});

test('what describes the event stays', () => {
  const kept = {
    market_id: 'm-1',
    chain_id: 137,
    address_book_size: 2,
    token_symbol: 'USDC',
    reason: 'insufficient_balance',
    confirmed: false,
    previous: null,
    transaction_hash: `0x${secretKey}`,
    title: 'Will the Fed cut rates in September?',
    attempt_id: '3f1c2a4e-8f5e-4c5a-9d59-0d6a2f3d4b5c',
    sentry_event_id: '1234567891234567891234567891234a',
  };
  expect(sanitize(kept)).toEqual(kept);
  expect(sanitize({ token_symbol: kept.sentry_event_id, reason: 'not enough money' })).toEqual({
    token_symbol: '[redacted]',
  });
});

test('size and depth are bounded', () => {
  const many = Object.fromEntries(Array.from({ length: 61 }, (_, index) => [`k${index}`, index]));
  expect(Object.keys(sanitize(many))).toHaveLength(60);
  expect(
    sanitize({
      long: 'a b '.repeat(50),
      list: Array.from({ length: 31 }, (_, index) => index),
      amount: Number.NaN,
      run: () => 1,
      mixed: [1, undefined, 3],
      a: { b: { c: { d: 1 } } },
      x: { y: [[1, 2]] },
    }),
  ).toEqual({
    long: 'a b '.repeat(40),
    list: Array.from({ length: 30 }, (_, index) => index),
    mixed: [1, null, 3],
    a: { b: { c: {} } },
    x: { y: [[null, null]] },
  });
});
