import { useEffect } from 'react';
import { TERMINAL_STATUSES } from '../execution/comboExecution';
import { isExecutionGone, useComboExecution } from '../execution/useComboExecution';
import { endSale, releaseLostSale, useComboSaleStore } from './comboSales';

/** Reads the pending sale of a combo until it has ended, and deals with its end. */
export function useFollowedSale(saleKey: string) {
  const pending = useComboSaleStore((sales) => sales.pending[saleKey]);
  const { data, error } = useComboExecution(pending?.executionId, pending?.linkedAccountId);
  const execution = data?.executionId === pending?.executionId ? data : undefined;
  const isGone = isExecutionGone(error);

  useEffect(() => {
    if (!pending) return;
    if (isGone) releaseLostSale(saleKey, pending.executionId);
    else if (execution && TERMINAL_STATUSES.has(execution.status)) endSale(saleKey, execution);
  }, [saleKey, pending, execution, isGone]);

  return { pending, execution };
}
