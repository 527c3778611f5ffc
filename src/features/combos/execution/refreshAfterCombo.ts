/*
 * Marks the cached combo positions and activity as stale, then sets off the general refetch after
 * a trade and a wallet balance refresh; nothing here is awaited, so callers go on before newer
 * data has arrived.
 */
import { scheduleWalletBalanceRefresh } from '@/core/assets/portfolio/balanceRefresh';
import { comboQueryKeys } from '@/core/positions/combos/comboQueryKeys';
import { queryClient } from '@/core/query';
import { triggerPostTradeRefetch } from '@/core/trading/tradeRefetch';

export function refreshComboPositions(): void {
  void queryClient.invalidateQueries({ queryKey: comboQueryKeys.positionsRoot });
}

/** For after a combo has, or may have, moved cash and shares. */
export function refreshAfterCombo(): void {
  refreshComboPositions();
  void queryClient.invalidateQueries({ queryKey: comboQueryKeys.activityRoot });
  triggerPostTradeRefetch();
  scheduleWalletBalanceRefresh(queryClient, { includePortfolio: false, includeHyperliquid: false });
}
