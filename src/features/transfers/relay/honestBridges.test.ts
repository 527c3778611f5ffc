import { allowanceFor } from '@sandbox/world/chains/evm/erc20.ts';
import { BRIDGE_CONTRACTS } from '@sandbox/world/chains/evm/relayDepository.ts';
import { type ChainName, tokenBySymbol } from '@sandbox/world/chains/tokens.ts';
import type { Habit } from '@sandbox/world/money/habits.ts';
import { startConverting } from '../convert/converting.fixture';
import { startWithdrawing } from '../withdraw/withdrawing.fixture';

// What bridges charge, round and ask for on an ordinary day refuses nobody, and costs no more than there is room for.

test.each<[ChainName, string, string, Habit[]]>([
  ['base', 'USDC', '25000000', ['bridge-fee-on-top', 'bridge-approves-without-end']],
  ['bsc', 'USDT', '25000000000000000000', ['bridge-resets-approvals', 'bridge-approves-without-end']],
  ['bsc', 'USDT', '25000000000000000000', ['bridge-uses-older-contracts']],
  ['polygon', 'POL', '4000000000000000000', ['bridge-uses-older-contracts', 'bridge-takes-coins-by-call']],
  ['arbitrum', 'USDC', '25000000', ['bridge-fee-on-top', 'bridge-delivers-less']],
  ['polygon', 'POL', '4000000000000000000', ['bridge-fee-on-top', 'bridge-takes-coins-by-call']],
  ['solana', 'USDC', '25000000', ['bridge-fee-on-top', 'bridge-price-moves']],
  ['base', 'USDC', '25000000', ['bridge-quotes-in-version-3', 'bridge-fee-on-top']],
  ['polygon', 'POL', '4000000000000000000', ['bridge-quotes-in-version-3']],
  ['solana', 'USDC', '25000000', ['bridge-quotes-in-version-3']],
])('on %s, %s becomes cash (%s, %j)', async (chain, symbol, amountRaw, habits) => {
  const { sandbox, person, clock, held, cash, convert, reach } = await startConverting(
    chain,
    symbol,
    amountRaw,
    habits,
  );
  const [before, cashBefore, amount] = [held(), cash(), BigInt(amountRaw)];
  await convert();
  await reach('filling');
  clock.skip(6000);
  await reach('success');
  expect(cash()).toBeGreaterThan(cashBefore);
  const paid = before - held();
  expect(paid).toBeGreaterThanOrEqual(amount);
  // Of little, the fee is much.
  expect(paid).toBeLessThan(amount + amount / (symbol === 'POL' ? 10n : 50n));
  if (chain === 'solana') return;
  // Nobody can take much of what was approved and not used.
  const token = tokenBySymbol(chain, symbol);
  for (const contract of BRIDGE_CONTRACTS) {
    expect(allowanceFor(sandbox, token, person.evm, contract)).toBeLessThan(amount / 5n);
  }
});

test.each<[string, Habit[]]>([
  ['polymarket', ['bridge-fee-on-top', 'bridge-delivers-less']],
  ['hyperliquid', ['bridge-fee-on-top']],
  ['hyperliquid', ['bridge-price-moves']],
  ['polymarket', ['bridge-quotes-in-version-3']],
  ['hyperliquid', ['bridge-quotes-in-version-3']],
])('cash leaves %s with %j', async (platform, habits) => {
  const request = { platform: platform as 'polymarket' | 'hyperliquid' };
  const withdrawing = await startWithdrawing(request, { spot: '0', perps: '40' }, habits);
  const { clock, cash, received, review, confirm, reach } = withdrawing;
  const before = received();
  const all = cash();
  await review('20');
  confirm();
  await reach('pending');
  clock.skip(6000);
  await reach('delivered');
  expect(received()).toBeGreaterThan(before + 19_000_000n);
  const paid = all.polymarket + all.hyperliquid - cash().polymarket - cash().hyperliquid;
  expect(paid).toBeLessThan(20_500_000n);
});
