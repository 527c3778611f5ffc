import type { Page } from '@playwright/test';
import { formatUnits, parseUnits } from 'viem/utils';
import type { Sandbox } from '../sandbox/sandbox.ts';
import { steerTransactions } from '../sandbox/world/chains/evm/chain.ts';
import { balanceOf, mint } from '../sandbox/world/chains/ledger.ts';
import { type ChainName, tokenBySymbol } from '../sandbox/world/chains/tokens.ts';
import { cashOf } from '../sandbox/world/money/pockets.ts';
import { expect, openApp, pressUntil, takePictures, test } from './app.ts';
import { slide } from './slide.ts';

// The smallest phone: what fits here fits everywhere.
test.use({ viewport: { width: 360, height: 640 } });

const FRIEND = '0xAb5801a7D398351b8bE11C439e05C5B3259aeC9B';
const SOLANA_FRIEND = 'US517G5965aydkZ46HS38QLi7UQiSojurfbQfKCELFx';
/** Some things are heard of only with the next read. */
const SOON = { timeout: 45_000 };

const step = (page: Page, name: string) => page.getByTestId(`send.${name}`);

interface Plan {
  chain: ChainName;
  symbol: string;
  to: string;
  /** What is typed, or the preset that is pressed. */
  amount: string;
}

/** From the route to the review, or to what comes in its place. Natives are chosen from the list, everything else comes with its address. */
async function enterSend(page: Page, { chain, symbol, to, amount }: Plan, next = 'review'): Promise<void> {
  const { asset } = tokenBySymbol(chain, symbol);
  await openApp(
    page,
    `/send?${new URLSearchParams({ chain, tokenAddress: asset === 'native' ? `${chain}:native` : asset })}`,
  );
  await step(page, 'recipient.input').fill(to);
  await pressUntil(step(page, 'recipient.continue'), step(page, 'amount'));
  if (/^\d/.test(amount)) await page.keyboard.type(amount);
  else await page.getByRole('button', { name: amount, exact: true }).click();
  await takePictures(page, `${chain}-${symbol}-amount`);
  await pressUntil(step(page, 'amount.continue'), step(page, next));
}

async function confirm(page: Page): Promise<void> {
  await expect(step(page, 'review.confirm')).toBeEnabled(SOON);
  await slide(page, step(page, 'review.confirm'));
}

const held = (sandbox: Sandbox, { chain, symbol, to }: Plan) =>
  balanceOf(sandbox, chain, to, tokenBySymbol(chain, symbol).asset);

test('each recipient gets what was reviewed, to the last digit', async ({ page, sandbox, openSignedIn }) => {
  test.setTimeout(300_000);
  const person = await openSignedIn('/home');
  const sends: Plan[] = [
    { chain: 'base', symbol: 'USDC', to: FRIEND, amount: '25' },
    { chain: 'bsc', symbol: 'BNB', to: FRIEND, amount: 'Max' },
    { chain: 'solana', symbol: 'USDC', to: SOLANA_FRIEND, amount: '12.345678' },
  ];
  for (const plan of sends) {
    const before = held(sandbox, plan);
    await enterSend(page, plan);
    const name = `${plan.chain}-${plan.symbol}`;
    await takePictures(page, `${name}-review`);
    const reviewed = await step(page, 'review.receive').innerText();
    await confirm(page);
    await expect(step(page, 'result')).toContainText('Delivered', SOON);
    await takePictures(page, `${name}-delivered`);
    const { decimals } = tokenBySymbol(plan.chain, plan.symbol);
    expect(`${formatUnits(held(sandbox, plan) - before, decimals)} ${plan.symbol}`).toBe(reviewed);
  }

  mint(sandbox, 'polygon', person.evm, tokenBySymbol('polygon', 'USDC').asset, parseUnits('30', 6));
  const cash = () => cashOf(sandbox, person.id).polymarket.total;
  const before = cash();
  await enterSend(page, { chain: 'polygon', symbol: 'USDC', to: person.venue, amount: '30' });
  await expect(step(page, 'review.receive')).toContainText('pUSD', SOON);
  await takePictures(page, 'conversion-review');
  const [minimum = ''] = (await step(page, 'review.receive').innerText()).split(' ');
  await confirm(page);
  await expect(step(page, 'result')).toContainText('Delivered', SOON);
  expect(cash() - before).toBeGreaterThanOrEqual(parseUnits(minimum, 6));
});

test('after a lost answer and a reload, the same send stays locked until its end is proven', async ({
  page,
  sandbox,
  openSignedIn,
  quietConsole,
}) => {
  test.setTimeout(300_000);
  quietConsole.allow(/Failed to load resource|ERR_/);
  const person = await openSignedIn('/home');
  const plan: Plan = { chain: 'polygon', symbol: 'USDC.e', to: FRIEND, amount: '5' };
  steerTransactions(sandbox, person.evm, 'waits');
  await enterSend(page, plan);
  await confirm(page);
  // A second slide does nothing.
  await step(page, 'review.confirm')
    .press('Enter')
    .catch(() => undefined);
  await expect(step(page, 'result')).toContainText('On its way', SOON);
  await takePictures(page, 'on-its-way');
  await expect(step(page, 'result')).toContainText('Not confirmed yet', SOON);

  await enterSend(page, plan, 'result');
  await expect(step(page, 'result')).toContainText('still unresolved', SOON);
  await takePictures(page, 'locked');
  steerTransactions(sandbox, person.evm, 'reverts');
  await step(page, 'result.check').click();
  await expect(step(page, 'review.error')).toContainText('transfer failed', SOON);
  await takePictures(page, 'reverted');
  expect(held(sandbox, plan)).toBe(0n);

  steerTransactions(sandbox, person.evm);
  await confirm(page);
  await expect(step(page, 'result')).toContainText('Delivered', SOON);
  expect(held(sandbox, plan)).toBe(5_000_000n);
});
