/*
 * Pins down how deposit routes are found, matched to intents and described in the network picker.
 * Most cases spread a fixture and change one or two fields, so the changed field explains the
 * result. Where `toBe` compares a network or option, the very object from the list must come back,
 * not an equal copy.
 */
import { baseUsdc, solanaUsdc, usdc, usdcIntent } from './deposit.fixture';
import type { DepositNetwork } from './depositOptions';
import {
  dedupeDepositOptions,
  findExactPredictFiatRoute,
  findIntentOptionAndNetwork,
  isExactPredictFiatIntent,
  isExactPredictFiatIntentShape,
  pickDefaultDepositRoute,
  pickNetworkForOption,
} from './depositRoutes';
import {
  formatAddressLimits,
  formatNetworkLimitSummary,
  formatNetworkRouteSummary,
  groupNetworksByAddress,
  providerLabel,
} from './networkTexts';

/**
 * `requiresAmount` is what `needsNoAmount` looks at, so a network wrapped in this is passed over
 * wherever an easy route is sought.
 */
const exact = (network: DepositNetwork): DepositNetwork => ({ ...network, requiresAmount: true });
/**
 * Cuts a route down to its two ids, which keeps a failed comparison short; null passes through.
 */
const route = (found: ReturnType<typeof pickDefaultDepositRoute>) =>
  found && [found.option.id, found.network.key];

test('a card pays only into USDC on Solana, of the first USDC option for Cash', () => {
  const second = { ...usdc, id: 'second' };
  expect(findExactPredictFiatRoute([{ ...usdc, symbol: ' usdc ' }])?.network).toBe(solanaUsdc);
  // The first Cash USDC option decides alone: it has only Base here, so the answer is null
  // although `second` follows it.
  expect(findExactPredictFiatRoute([{ ...usdc, networks: [baseUsdc] }, second])).toBeNull();
  expect(findExactPredictFiatRoute([{ ...usdc, destination: 'crypto' }, second])?.option).toBe(second);
  // One differing field is enough to refuse the network, even with the right mint.
  for (const wrong of [{ decimals: 9 }, { chainId: '1151111081099710' }, { provider: 'native-wallet' }]) {
    expect(findExactPredictFiatRoute([{ ...usdc, networks: [{ ...solanaUsdc, ...wrong }] }])).toBeNull();
  }
});

test('an intent is handed to a checkout only when it is that route', () => {
  const purchase = { ...usdcIntent, purpose: 'fiat_checkout' };
  expect(isExactPredictFiatIntent(purchase, solanaUsdc)).toBe(true);
  // Only the purpose differs from `purchase`. A missing purpose would count as a checkout, so the
  // fixture has to carry another one.
  expect(isExactPredictFiatIntent(usdcIntent, solanaUsdc)).toBe(false);
  expect(isExactPredictFiatIntent(purchase, baseUsdc)).toBe(false);
  const hasShape = (depositAddress: string) =>
    isExactPredictFiatIntentShape({ ...purchase, assetSymbol: ' usdc ', depositAddress });
  // 32 characters is the shortest length allowed, counted after the spaces are trimmed.
  expect(['1', 'z'].map((letter) => hasShape(` ${letter.repeat(32)} `))).toEqual([true, true]);
  // Too short at 31, too long at 45; the last two have a fitting length (42 and 41) but contain
  // `0` and `l`, which the address alphabet leaves out.
  expect(['1'.repeat(31), '1'.repeat(45), `0x${'1'.repeat(40)}`, `${'1'.repeat(40)}l`].some(hasShape)).toBe(
    false,
  );
});

test('what an intent was made for is found again', () => {
  // Same chain, provider and address family as `solanaUsdc`, and first in the list, so only the
  // token contract can tell the two apart.
  const coin = { ...solanaUsdc, key: 'sol', tokenContract: undefined };
  const options = [{ ...usdc, networks: [coin, ...usdc.networks] }];
  expect(findIntentOptionAndNetwork(options, { ...usdcIntent, assetSymbol: 'usdc' })?.network).toBe(
    solanaUsdc,
  );
  const ofCoin = { ...usdcIntent, originTokenContract: undefined };
  // Two missing contracts both compare as empty text, and so match.
  expect(findIntentOptionAndNetwork(options, ofCoin)?.network).toBe(coin);
  expect(findIntentOptionAndNetwork([usdc], ofCoin)).toBeNull();
});

test('a person starts where they were last, else with USDC on Solana, else without an exact amount', () => {
  // Both networks share one key; they differ only in whether an exact amount is needed.
  const eth = { ...usdc, id: 'eth', symbol: 'ETH', networks: [exact(baseUsdc), baseUsdc] };
  const last = { optionId: 'eth', networkKey: baseUsdc.key };
  // A remembered route wins even if it needs an exact amount: the lookup by key meets the `exact`
  // copy first.
  expect(route(pickDefaultDepositRoute([eth, usdc], last))).toEqual(['eth', 'base-usdc']);
  const gone = { optionId: 'eth', networkKey: 'gone' };
  // When the remembered network is gone, its option gets no preference either: the choice moves on
  // to USDC, although `eth` comes first.
  expect(route(pickDefaultDepositRoute([eth, usdc], gone))).toEqual(['polymarket-usdc', 'solana-usdc']);
  const padded = { ...usdc, symbol: ' usdc ' };
  // Symbols are not trimmed in this lookup, so the padded one is not taken for USDC and the first
  // network without an exact amount is used.
  expect(pickDefaultDepositRoute([eth, padded])?.network).toBe(eth.networks[1]);
  const strict = { ...usdc, networks: [exact(solanaUsdc)] };
  expect(pickDefaultDepositRoute([strict, eth])?.network).toBe(eth.networks[1]);
  expect(pickDefaultDepositRoute([strict])?.network).toBe(strict.networks[0]);
  // The last resort looks only at the first option. That one has no networks, so `strict` behind
  // it is not tried.
  expect(pickDefaultDepositRoute([{ ...usdc, networks: [] }, strict])).toBeNull();
  expect(pickDefaultDepositRoute([])).toBeNull();
});

test('another asset is sent over the same chain, where it can be', () => {
  const others = { ...usdc, networks: [exact(baseUsdc), solanaUsdc] };
  // Staying on the same chain counts for more than avoiding an exact amount.
  expect(pickNetworkForOption(others, baseUsdc)).toBe(others.networks[0]);
  expect(pickNetworkForOption(others, { ...baseUsdc, chainId: '1' })).toBe(solanaUsdc);
  expect(pickNetworkForOption({ ...usdc, networks: [] })).toBeUndefined();
});

test('an option that comes twice is offered once', () => {
  // Only the id is compared: the second copy is dropped despite its different networks, while
  // equal contents under another id stay.
  expect(dedupeDepositOptions([usdc, { ...usdc, networks: [] }, { ...usdc, id: 'other' }])).toHaveLength(2);
});

test.each([
  [{ minAmountUsd: '10', maxAmountUsd: '250000' }, 'Min $10 · Max $250,000', 'Min $10'],
  [{ maxAmountUsd: '1000.50' }, 'Max $1,000.50', 'Max $1,000.50'],
  [{ minAmountUsd: 'abc' }, 'Min $abc', 'Min $abc'],
  [{ minAmountUsd: '0' }, 'Min $0', 'Min $0'],
  [{ minAmountUsd: '', maxAmountUsd: '' }, 'No published limit', 'No published limit'],
  [{ minAmountUsd: '5', name: 'Bitcoin' }, 'Min $5', 'Min $5 · Can take an hour'],
])('limits %p: %s', (changes, limits, summary) => {
  // No hint fits "Sonic", so the summary shows limits alone; `changes` comes last so that the
  // Bitcoin row can replace the name.
  const network = { ...baseUsdc, name: 'Sonic', ...changes };
  expect(formatNetworkLimitSummary(network)).toBe(limits);
  expect(formatNetworkRouteSummary(network)).toBe(summary);
});

test('beside an address people read what happens to less than the minimum', () => {
  const network = { ...baseUsdc, minAmountUsd: '2', maxAmountUsd: '50000' };
  expect(formatAddressLimits(network)).toBe('Less than $2 may not be credited · Max $50,000');
  expect(formatAddressLimits({ ...network, minAmountUsd: undefined })).toBe('Max $50,000');
});

test('networks stand together by their kind of address', () => {
  const named = (key: string, addressFamily?: DepositNetwork['addressFamily']) => ({
    ...baseUsdc,
    key,
    addressFamily,
  });
  const groups = groupNetworksByAddress([
    named('a', 'evm'),
    named('b', 'svm'),
    named('c', 'evm'),
    named('d'),
  ]);
  // Groups follow the first appearance of their family, so "c" joins "a" ahead of "b"; a network
  // without a family lands in "other".
  expect(groups.map(({ family, networks }) => [family, networks.map(({ key }) => key).join()])).toEqual([
    ['evm', 'a,c'],
    ['svm', 'b'],
    ['other', 'd'],
  ]);
  // "constructor" is a name that plain objects inherit, so it would find a function if the lookup
  // did not check for own keys.
  expect(['hyperliquid-bridge2', 'foo', '', 'native-wallet', 'constructor'].map(providerLabel)).toEqual([
    'Hyperliquid Bridge2',
    'Foo',
    '',
    'Native Wallet',
    'Constructor',
  ]);
});
