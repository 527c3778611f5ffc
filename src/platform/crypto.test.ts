import { webcrypto } from 'node:crypto';
import {
  decryptAesGcm,
  encryptAesGcm,
  pbkdf2Sha256,
  randomBytes,
  randomUUID,
  sha256,
} from '@/platform/crypto';

const bytes = (hex: string) => Uint8Array.from(hex.match(/../g) ?? [], (pair) => Number.parseInt(pair, 16));
const hex = (data: Uint8Array) => Array.from(data, (byte) => byte.toString(16).padStart(2, '0')).join('');
const text = (value: string) => new TextEncoder().encode(value);

function offerWebCrypto(subtle: typeof webcrypto.subtle | undefined) {
  Object.defineProperty(globalThis.crypto, 'subtle', { configurable: true, value: subtle });
}

test('SHA-256 agrees with the published vector', () => {
  // FIPS 180-2, "abc".
  expect(hex(sha256(text('abc')))).toBe('ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad');
});

describe.each([
  ['with Web Crypto', webcrypto.subtle],
  ['on a page without https, where there is none', undefined],
])('%s', (_name, subtle) => {
  beforeEach(() => offerWebCrypto(subtle));
  afterEach(() => offerWebCrypto(undefined));

  test('PBKDF2 agrees with the published vector', async () => {
    // RFC 7914, section 11.
    const key = await pbkdf2Sha256({
      password: text('passwd'),
      salt: text('salt'),
      iterations: 1,
      length: 64,
    });
    expect(hex(key)).toBe(
      '55ac046e56e3089fec1691c22544b605f94185216dde0465e68b9d57c20dacbc' +
        '49ca9cccf179b645991664b39d77ef317c71b845b1e30bd509112041d3a19783',
    );
  });

  // The GCM specification's test case 16: AES-256 with additional data.
  const sealed = {
    key: bytes('feffe9928665731c6d6a8f9467308308feffe9928665731c6d6a8f9467308308'),
    iv: bytes('cafebabefacedbaddecaf888'),
    additionalData: bytes('feedfacedeadbeeffeedfacedeadbeefabaddad2'),
  };
  const plain = bytes(
    'd9313225f88406e5a55909c5aff5269a86a7a9531534f7da2e4c303d8a318a72' +
      '1c3c0c95956809532fcf0e2449a6b525b16aedf5aa0de657ba637b39',
  );
  const cipher =
    '522dc1f099567d07f47f37a32a84427d643a8cdcbfe5c0c97598a2bd2555d1aa' +
    '8cb08e48590dbb3da7b08b1056828838c5f61e6393ba7a0abcc9f662' +
    '76fc6ece0f4e1768cddf8853bb2d551b';

  test('AES-GCM agrees with the published vector, both ways', async () => {
    expect(hex(await encryptAesGcm({ ...sealed, data: plain }))).toBe(cipher);
    expect(hex(await decryptAesGcm({ ...sealed, data: bytes(cipher) }))).toBe(hex(plain));
  });

  test('AES-GCM refuses what was changed', async () => {
    const changed = bytes(cipher);
    changed[3] = (changed[3] ?? 0) ^ 1;
    await expect(decryptAesGcm({ ...sealed, data: changed })).rejects.toThrow();
    await expect(
      decryptAesGcm({ ...sealed, additionalData: text('other'), data: bytes(cipher) }),
    ).rejects.toThrow();
  });
});

test('random bytes come in any length and are never made up', () => {
  expect(new Set(randomBytes(70_000)).size).toBe(256);
  expect(randomUUID()).toMatch(/^[\da-f]{8}-[\da-f]{4}-4[\da-f]{3}-[89ab][\da-f]{3}-[\da-f]{12}$/);
  const refuse = jest.spyOn(globalThis.crypto, 'getRandomValues').mockImplementation(() => {
    throw new Error('no entropy');
  });
  expect(() => randomBytes(16)).toThrow('no entropy');
  refuse.mockRestore();
});
