import { useEffect } from 'react';
import { TERMINAL_STATUSES } from '../execution/comboExecution';
import { isExecutionGone, useComboExecution } from '../execution/useComboExecution';
import { endSale, releaseLostSale, useComboSaleStore } from './comboSales';

/** Reads the pending sale of a combo until it has ended, and deals with its end. */
export function useFollowedSale(comboPositionId: string) {
  const pending = useComboSaleStore((sales) => sales.pending[comboPositionId]);
  const { data, error } = useComboExecution(pending?.executionId);
  const execution = data?.executionId === pending?.executionId ? data : undefined;
  const isGone = isExecutionGone(error);

  useEffect(() => {
    if (!pending) return;
    if (isGone) releaseLostSale(comboPositionId, pending.executionId);
    else if (execution && TERMINAL_STATUSES.has(execution.status)) endSale(comboPositionId, execution);
  }, [comboPositionId, pending, execution, isGone]);

  return { pending, execution };
}
