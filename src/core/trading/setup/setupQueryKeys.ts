import { queryClient } from '@/core/query';

export const unifiedSetupQueryKeys = {
  /** For Polymarket it holds the whole setup status, for other platforms the approval status. */
  approvals: (
    platform: string,
    address: string | null,
    proxyAddress?: string | null,
    walletType?: string | null,
  ) => ['unified-setup', 'approvals', platform, address, proxyAddress ?? null, walletType ?? null] as const,
  balance: (platform: string, key: string | null) => ['unified-setup', 'balance', platform, key] as const,
};

/** Reads status and balances again; settles when the status is there. */
export async function refreshSetupQueries(): Promise<void> {
  const status = { queryKey: ['unified-setup', 'approvals'] as const };
  // An invalidation joins a first read that is under way, and its answer may be from before the setup.
  await queryClient.cancelQueries(status);
  void queryClient.invalidateQueries({ queryKey: ['unified-setup', 'balance'] });
  await queryClient.invalidateQueries(status);
}
