import { renderAppHook } from '@test/renderAppHook';
import { waitFor } from '@testing-library/react';
import { usePortfolioGateway } from '@/core/assets/portfolio/usePortfolioGateway';
import { queryClient } from '@/core/query';
import { useConvertibleAssets } from '@/features/transfers/convert/useConvertibleAssets';
import { useDepositArrivals } from './useDepositArrivals';

export const PATIENT = { timeout: 10_000 };

export function usePortfolioVisit() {
  const assets = useConvertibleAssets();
  const all = [...assets.ready, ...assets.blocked.map(({ asset }) => asset)];
  const hasEachSourceTried = usePortfolioGateway().isReady;
  return { ...assets, ...useDepositArrivals(all, assets.isReady), hasEachSourceTried };
}

/** Opens the portfolio with the balances of now. */
export async function visit() {
  queryClient.clear();
  const view = await renderAppHook(usePortfolioVisit);
  await waitFor(() => expect(view.result.current.isReady).toBe(true), PATIENT);
  const landed = () =>
    view.result.current.arrivals.map(({ asset, arrivedUsd }) => [
      asset.assetKey.split(':')[0],
      asset.symbol,
      arrivedUsd,
    ]);
  return { ...view, landed };
}
