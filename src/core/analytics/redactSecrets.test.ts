/*
 * Feeds made-up secrets through the redaction and compares whole results, so that both a leak and
 * a lost piece of harmless text show up. The seed phrase rule is tested from both sides: ordinary
 * sentences must survive, and no word of the English list may break up a phrase.
 */
import { wordlist } from '@scure/bip39/wordlists/english.js';
import { redactSecrets } from './redactSecrets';

const seedWords = 'legal winner thank year wave sausage worth useful legal winner thank yellow';
const secretKey = '4c0883a69102937d6231471b5dbb6204fe5129617082792ae468d01a3f362318';

test('crash reports keep their sense and lose their secrets', () => {
  const report = {
    message: `GET https://api.example.com/orders?token=abc failed for ada@example.com with Bearer 81f2c1`,
    breadcrumbs: [
      { data: { url: '/live?ticket=8812&page=2' } },
      { message: `keys ${secretKey}: ${seedWords}` },
    ],
    exception: { stacktrace: [{ filename: 'node_modules/@noble/hashes/sha2.js' }] },
  };
  expect(redactSecrets(report)).toEqual({
    message: 'GET https://api.example.com/orders failed for [redacted] with [redacted]',
    breadcrumbs: [
      { data: { url: '/live?ticket=[redacted]&page=2' } },
      { message: 'keys [redacted]: [redacted]' },
    ],
    exception: { stacktrace: [{ filename: 'node_modules/@noble/hashes/sha2.js' }] },
  });
});

test('an error with a long transaction in it is read in no time', () => {
  const startedAt = performance.now();
  // Both texts are 100,000 characters long after the "0x" and must come back unchanged; a pattern
  // that backtracks without limit would exceed the time.
  for (const part of ['ab12', 'a.b-']) {
    const text = `0x${part.repeat(25_000)}`;
    expect(redactSecrets(text)).toBe(text);
  }
  expect(performance.now() - startedAt).toBeLessThan(2000);
});

test('a sentence of short words is no seed phrase, but a phrase inside one is', () => {
  const sentence = 'Could not read the stored wallet record because the secure store was locked';
  expect(redactSecrets(sentence)).toBe(sentence);
  // "the" and "from" cannot belong to a phrase, so the match starts at "phrase" and takes the 24
  // seed words with it.
  expect(redactSecrets(`Could not import the phrase ${seedWords} ${seedWords} from the backup`)).toBe(
    'Could not import the [redacted] from the backup',
  );
});

test('no seed word makes a phrase pass for a sentence', () => {
  const half = 'legal winner thank year wave sausage';
  // A word the pattern refuses would split the thirteen into two runs of six, both under the
  // twelve needed, and be listed here.
  const missed = wordlist.filter((word) => redactSecrets(`${half} ${word} ${half}`) !== '[redacted]');
  expect(missed).toEqual([]);
});
