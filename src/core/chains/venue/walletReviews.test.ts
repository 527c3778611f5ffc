import { POLYMARKET_CONTRACTS } from './polymarket';

const load = (contracts?: string) => {
  jest.resetModules();
  if (contracts) process.env.EXPO_PUBLIC_VENUE_CONTRACTS = contracts;
  else delete process.env.EXPO_PUBLIC_VENUE_CONTRACTS;
  return require('./walletReviews') as typeof import('./walletReviews');
};
afterEach(() => load());

test('a build can name further contracts of the venue that wallets may approve', () => {
  const [one, other, stranger] = ['aB', 'cD', 'eF'].map((byte) => `0x${byte.repeat(20)}`);
  const approve = (spender = '') => ({
    to: POLYMARKET_CONTRACTS.PUSD,
    value: '0',
    data: `0x095ea7b3${spender.slice(2).toLowerCase().padStart(64, '0')}${'f'.repeat(64)}`,
  });
  const spenders = [POLYMARKET_CONTRACTS.CTF_EXCHANGE, one, other, stranger];
  const listAllowed = (contracts?: string) => {
    const { isVenueApproval } = load(contracts);
    return spenders.map((spender) => isVenueApproval(approve(spender)));
  };
  expect(listAllowed()).toEqual([true, false, false, false]);
  expect(listAllowed(`${one},${other}`)).toEqual([true, true, true, false]);
});
