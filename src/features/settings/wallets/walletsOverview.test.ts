import { balanceOf, mint } from '@sandbox/world/chains/ledger.ts';
import { tokenBySymbol } from '@sandbox/world/chains/tokens.ts';
import { alterAnswers } from '@test/alterAnswers';
import { renderAppHook } from '@test/renderAppHook';
import { startTestApp } from '@test/testApp';
import { act, waitFor } from '@testing-library/react';
import { priceStoreApi } from '@/core/assets/prices/priceStore';
import { useWalletsOverview } from './useWalletsOverview';

test('coins without a price of their own count at the live one, and till then no sum seems whole', async () => {
  const { sandbox, person } = await startTestApp();
  const { asset } = tokenBySymbol('base', 'SEED');
  mint(sandbox, 'base', person.evm, asset, -balanceOf(sandbox, 'base', person.evm, asset));
  mint(sandbox, 'arbitrum', person.evm, 'native', 2n * 10n ** 18n);
  const { result } = await renderAppHook(useWalletsOverview);
  const shown = () => [...result.current.wallets.map(({ balance }) => balance), result.current.total];
  await waitFor(() => expect(result.current.total).toMatch(/^\$/), { timeout: 10_000 });
  expect(shown()).toEqual([/\d$/, /\+$/, /\+$/].map(expect.stringMatching));

  const known = result.current.total;
  const tick = (id: string, value: number) =>
    act(() =>
      priceStoreApi.getState().updatePrices({ [id]: { value, updateUnixTime: 0, updateHumanTime: '' } }),
    );
  await tick('arbitrum:native', 4000);
  expect(result.current.total).toMatch(/\+$/);
  await tick('polygon:native', 0.2);
  expect(shown()).toEqual([/\d$/, /\d$/, /\d$/].map(expect.stringMatching));
  const dollars = (text: string) => Number(text.replace(/[$,+]/g, ''));
  // 2.008 ETH and 5 POL.
  expect(dollars(result.current.total) - dollars(known)).toBeCloseTo(8033);
});

test('a sum from which a holding is missing is not shown', async () => {
  await startTestApp();
  alterAnswers(/v2\/portfolio/, (answer) => {
    const solana = answer.snapshots.find(({ chain }: { chain: string }) => chain === 'solana');
    solana.holdings[0].quantity = null;
    return answer;
  });
  const { result } = await renderAppHook(useWalletsOverview);
  await waitFor(() => expect(result.current.hasFailed).toBe(true));
  expect(result.current.wallets.map(({ balance }) => balance)).toEqual(['—', '—']);
});
