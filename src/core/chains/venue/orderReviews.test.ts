import { buildPolymarketOrderTypedData } from './orderTypedData';
import { POLYMARKET_ZERO_BYTES32, SignatureType } from './polymarket';

const MAKER = `0x${'a'.repeat(40)}`;
const [own, other] = ['aB', 'cD'].map((byte) => `0x${byte.repeat(32)}`) as [string, string];

const SETTINGS = ['EXPO_PUBLIC_POLYMARKET_BUILDER', 'EXPO_PUBLIC_API_URL'] as const;

const orderOf = (builder: string, tokenId = '7') =>
  buildPolymarketOrderTypedData({
    salt: '1',
    maker: MAKER,
    signer: MAKER,
    tokenId,
    makerAmount: '1',
    takerAmount: '2',
    side: 0,
    signatureType: SignatureType.EOA,
    timestamp: '1',
    metadata: POLYMARKET_ZERO_BYTES32,
    builder,
  });

/** Whether a build with this builder and backend signs orders with nobody, its own builder and another one. */
async function listSigned(...settings: string[]): Promise<boolean[]> {
  jest.resetModules();
  for (const [index, name] of SETTINGS.entries()) process.env[name] = settings[index] ?? '';
  const { reviewOrder } = require('./orderReviews') as typeof import('./orderReviews');
  const review = reviewOrder({ subject: 'order', makers: [MAKER], compare: () => [] });
  return Promise.all(
    [POLYMARKET_ZERO_BYTES32, own.toLowerCase(), other].map((builder) =>
      review.pass(orderOf(builder) as never).then(
        () => true,
        () => false,
      ),
    ),
  );
}
const before = SETTINGS.map((name) => process.env[name] ?? '');
afterEach(() => listSigned(...before));

test('only the builder that the build names may take a fee of an order', async () => {
  expect(await listSigned()).toEqual([true, false, false]);
  expect(await listSigned(own)).toEqual([true, true, false]);
  expect(await listSigned(own, 'https://nuvra.app/api')).toEqual([true, true, false]);
  // The real backend has one of its own, which a build without this setting can't know.
  expect(await listSigned('', 'https://nuvra.app/api')).toEqual([true, true, true]);
});

test('an order for a share of a later kind is not signed for an exchange that doesn’t trade it', async () => {
  const { reviewOrder } = require('./orderReviews') as typeof import('./orderReviews');
  const review = reviewOrder({ subject: 'order', makers: [MAKER], compare: () => [] });
  const order = orderOf(POLYMARKET_ZERO_BYTES32, String(4n << 248n));
  await expect(review.pass(order as never)).rejects.toThrow('Update the app to trade it.');
});
