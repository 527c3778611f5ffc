import { useEffect } from 'react';
import { useBackendAwareHip4Catalog } from '@/core/hyperliquid/catalog/catalogQueries';

/** A market that loses its price or its book has mostly settled. The catalogue then says so, once it is read again. */
export function useSettlementCheck(hasStopped: boolean): void {
  const { refetch } = useBackendAwareHip4Catalog({ enabled: false });
  useEffect(() => {
    // A read that is on its way already was asked for before that.
    if (hasStopped) void refetch();
  }, [hasStopped, refetch]);
}
