import { useQuery } from '@tanstack/react-query';
import { useAuth } from '@/core/auth/AuthProvider';
import type { ComboPositionsOptions } from '@/core/predictions/accounts/positionsAndCash';
import { comboQueryKeys } from './comboQueryKeys';
import { getComboPositions } from './comboReads';

interface HeldCombosOptions extends Omit<ComboPositionsOptions, 'user' | 'limit' | 'offset'> {
  enabled?: boolean;
  staleTime?: number;
  /** Only in the foreground. */
  refetchInterval?: number | false;
  refetchOnMount?: boolean | 'always';
}

/** The combos that an account holds, by default the person's own. `mapComboPositions` makes rows of them. */
export function useComboPositions(options: HeldCombosOptions = {}) {
  const { address, enabled = true, staleTime = 15_000, refetchInterval, refetchOnMount, ...filter } = options;
  const { user } = useAuth();
  const holder = address || user?.polymarketProxyAddress;
  const params = { sort: 'current_value_desc', ...filter };
  return useQuery({
    queryKey: comboQueryKeys.positions(holder, params),
    queryFn() {
      if (!holder) throw new Error('Address missing');
      return getComboPositions({ ...params, address: holder });
    },
    enabled: enabled && Boolean(holder),
    staleTime,
    refetchInterval,
    refetchOnMount,
  });
}
