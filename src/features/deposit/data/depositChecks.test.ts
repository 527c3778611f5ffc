/*
 * Tests the checks that stand between a backend answer and a receiving address on screen. The
 * first part works on fixtures: an intent and a choice that agree, then one deviation at a time.
 * The last test asks the sandbox backend for an address on every route it offers, first honestly
 * and then with falsified answers. Most refusals share one message, so a case proves its point
 * only if nothing else in it is wrong.
 */
import { connectSdk } from '@sandbox/testing/connectedSdk';
import { DEPOSIT_MISHAPS, steerDeposits } from '@sandbox/world/money/depositIntents.ts';
import { addressesOf } from '@sandbox/world/money/holdings.ts';
import { base58 } from '@scure/base';
import type { DepositIntent } from '@/core/sdk/funding/depositIntent';
import { baseUsdc, solanaUsdc, usdc, usdcIntent } from './deposit.fixture';
import {
  isReceivingAddress,
  manualDepositError,
  ownWalletError,
  validateDepositUpdate,
  validateSelectedDeposit,
} from './depositChecks';
import { type DepositAddressFamily, readDepositOptions } from './depositOptions';

/**
 * Fills all bytes with 9, then overwrites only the first. `bytes(25, 0x41)` thus has the length
 * and leading byte that the Tron check wants, and 0x42 misses by that byte alone.
 */
const bytes = (length: number, first = 7) => base58.encode(new Uint8Array(length).fill(9).fill(first, 0, 1));
/**
 * Ten digits four times over make the forty of an EVM address, in mixed case.
 */
const hex = 'aBcDeF0123'.repeat(4);

// Near misses matter most here: a capital X in the prefix, 39 digits, a trailing space, the zero
// address. The svm row that starts with 0 holds a character outside the base58 alphabet, so
// decoding throws and must end as false, not as an error.
test.each<[DepositAddressFamily, string, boolean]>([
  ['evm', `0x${hex}`, true],
  ['evm', `0X${hex}`, false],
  ['evm', `0x${hex.slice(1)}`, false],
  ['evm', `0x${hex} `, false],
  ['evm', `0x${'0'.repeat(40)}`, false],
  ['svm', bytes(32), true],
  ['svm', bytes(31), false],
  ['svm', bytes(33), false],
  ['svm', `0${bytes(32).slice(1)}`, false],
  ['tron', 'TR7NHqjeKQxGTCi8q8ZY4pL8otSzgjLj6t', true],
  ['tvm', bytes(25, 0x41), true],
  ['tron', bytes(25, 0x42), false],
  ['btc', 'bc1qar0srrr7xfkvy5l643lydnw9re59gtzzwf5mdq', true],
  ['btc', 'BC1QAR0SRRR7XFKVY5L643LYDNW9RE59GTZZWF5MDQ', false],
  ['btc', '1A1zP1eP5QGefi2DMPTfTL5SLmv7DivfNa', true],
  ['btc', '2A1zP1eP5QGefi2DMPTfTL5SLmv7DivfNa', false],
])('%s address %s: %p', (family, address, isGood) => {
  expect(isReceivingAddress(address, family)).toBe(isGood);
});

test('an address of an unknown kind is no address', () => {
  expect(isReceivingAddress(`0x${hex}`, undefined)).toBe(false);
  expect(isReceivingAddress(undefined, 'evm')).toBe(false);
});

const SELECTION =
  'This receiving address could not be verified for your selected asset and network. Please try again.';
const cash = usdcIntent.destinationAddress;
const chosen = { option: usdc, network: solanaUsdc, userId: 'ada', account: cash };

test('an intent for what was chosen passes, whatever the letter case of its hex addresses', () => {
  expect(validateSelectedDeposit(usdcIntent, { ...chosen, account: cash.toLowerCase() })).toBe(usdcIntent);
  // `slice(2)` leaves the prefix alone, so only the digits change case.
  const contract = `0x${baseUsdc.tokenContract?.slice(2).toUpperCase()}`;
  const onBase: DepositIntent = {
    ...usdcIntent,
    provider: 'relay-deposit-address',
    originChainId: '8453',
    originAddressFamily: 'evm',
    originCurrency: contract,
    originTokenContract: contract,
    depositAddress: `0x${hex}`,
  };
  expect(validateSelectedDeposit(onBase, { ...chosen, network: baseUsdc })).toBe(onBase);
  // The chain's own coin has no contract, but a currency all the same.
  const coin = { ...baseUsdc, tokenContract: undefined };
  // With no contract on the network, the currency is compared with the zero address and
  // `originTokenContract` is not compared at all.
  const coinIntent = { ...onBase, originTokenContract: undefined, originCurrency: `0x${'0'.repeat(40)}` };
  expect(validateSelectedDeposit(coinIntent, { ...chosen, network: coin })).toBe(coinIntent);
  // The USDC contract as currency is not the zero address, so a token cannot pass for the chain's
  // own coin.
  expect(() => validateSelectedDeposit(onBase, { ...chosen, network: coin })).toThrow(SELECTION);
});

// Each row changes one field of an intent that passes otherwise. The chain row uses the other id
// that has Solana's logo, and is still refused because ids are compared as text. The mint in small
// letters fails since base58 addresses keep their case.
test.each<[string, Partial<DepositIntent>]>([
  ['person', { userId: 'eve' }],
  ['destination', { destination: 'crypto' }],
  ['kind of asset', { assetKind: 'position' }],
  ['spelling of the asset', { assetSymbol: 'usdc' }],
  ['chain', { originChainId: '1151111081099710' }],
  ['provider', { provider: 'relay-deposit-address' }],
  ['number of decimals', { originDecimals: 9 }],
  ['letter case of the mint', { originCurrency: usdcIntent.originCurrency.toLowerCase() }],
  ['token', { originTokenContract: undefined }],
  ['kind of address', { depositAddress: `0x${hex}` }],
  ['credited account', { destinationAddress: `0x${hex}` }],
])('an intent with another %s is refused', (_, changes) => {
  const check = () => validateSelectedDeposit({ ...usdcIntent, ...changes }, chosen);
  expect(check).toThrow(SELECTION);
});

test('nobody is shown an address without being signed in, nor for a network of an unknown kind', () => {
  expect(manualDepositError(usdcIntent, { ...chosen, userId: undefined })).toBe(SELECTION);
  const unknown = { ...solanaUsdc, addressFamily: undefined };
  expect(manualDepositError(usdcIntent, { ...chosen, network: unknown })).toBe(SELECTION);
});

test('purpose and exact amount count too', () => {
  // What was typed is trimmed and then compared as text, not as a number: ' 10.5 ' matches '10.5',
  // but '10.50' does not. Without a typed amount the comparison is skipped.
  const error = (changes: Partial<DepositIntent>, amount?: string) =>
    manualDepositError({ ...usdcIntent, ...changes }, { ...chosen, amount });
  expect(error({ purpose: 'fiat_checkout' })).toBe('The receiving route could not be verified.');
  expect(error({ purpose: undefined })).toBeNull();
  expect(error({ amountFormatted: '10.5' }, ' 10.5 ')).toBeNull();
  expect(error({ amountFormatted: '10.5' }, '10.50')).toBe('The exact deposit amount could not be verified.');
  expect(error({}, '10.5')).toBe('The exact deposit amount could not be verified.');
});

test('once shown, a deposit may move on but not change', () => {
  const CHANGED =
    'The deposit details changed unexpectedly. Your original receiving address has been preserved.';
  // Returns a function, because `toThrow` has to make the call itself. `next` is laid over the
  // plain intent, not over `shown`, so a field given only in `shown` is missing from the update.
  const read =
    (next: Partial<DepositIntent>, shown: Partial<DepositIntent> = {}) =>
    () =>
      validateDepositUpdate({ ...usdcIntent, ...shown }, { ...usdcIntent, ...next });
  expect(read({ status: 'completed', warnings: ['late'], originNetworkName: 'SOL' })).not.toThrow();
  expect(read({ destinationAddress: cash.toLowerCase() })).not.toThrow();
  // The shown intent had no amount yet, so one may appear; the last case below has one that
  // vanishes, and that is refused.
  expect(read({ amount: '5', amountFormatted: '0.000005' })).not.toThrow();
  // An empty contract equals a missing one, but here the shown intent has a mint, so emptying it
  // is a change.
  for (const next of [{ routeId: 'route-2' }, { depositAddress: bytes(32) }, { originTokenContract: '' }]) {
    expect(read(next)).toThrow(CHANGED);
  }
  expect(read({ depositAddress: usdcIntent.depositAddress.toLowerCase() })).toThrow(CHANGED);
  expect(read({ amount: undefined }, { amount: '5' })).toThrow(CHANGED);
});

test('every address that the backend gives out passes, and none that it falsifies', async () => {
  const { sdk, sandbox, person } = await connectSdk();
  const { venue, evm, solana: svm } = addressesOf(sandbox, person.id);
  const { options } = readDepositOptions(await sdk.funding.getDepositOptions());
  const routes = options.flatMap((option) => option.networks.map((network) => ({ option, network })));
  const families = new Set(routes.map(({ network }) => network.addressFamily));
  expect([...families].sort()).toEqual(['btc', 'evm', 'svm', 'tron']);

  const errorOf = async ({ option, network }: (typeof routes)[number]) => {
    // Where the network demands an amount, the answer must repeat exactly this text.
    const amount = network.requiresAmount ? '50.5' : undefined;
    const intent = await sdk.funding.createDepositIntent({
      destination: option.destination,
      assetKind: option.kind,
      assetSymbol: option.symbol,
      networkKey: network.key,
      amountFormatted: amount,
    });
    // Only for Cash is there an account to compare with the credited one. For the other
    // destinations `ownWalletError` adds its comparison, and only where the provider is the native
    // wallet on an EVM or Solana chain.
    const account = option.destination === 'polymarket' ? venue : undefined;
    return (
      manualDepositError(intent, { option, network, userId: person.id, account, amount }) ??
      ownWalletError(intent, { evm, svm })
    );
  };
  for (const route of routes) expect(await errorOf(route)).toBeNull();

  const cashRoutes = routes.filter(({ option }) => option.destination === 'polymarket');
  const falsifying = DEPOSIT_MISHAPS.filter((mishap) => /^other|^malformed/.test(mishap));
  // Fixes the count, so that renamed mishaps cannot leave the loop below with nothing to try.
  expect(falsifying).toHaveLength(4);
  for (const mishap of falsifying) {
    steerDeposits(sandbox, mishap);
    for (const route of cashRoutes) expect(await errorOf(route)).toBe(SELECTION);
  }
});
