import { formatExactCents } from '@/core/figures';
import type { PolymarketRewardPreview } from '@/core/markets/rewards/rewardPreview';
import { t } from '@/ui/language';
import type { InputActionControl, InputActionField, InputActionNotice } from '../modal/modalConfig';
import type { LimitPrice } from './limitPrice';

/** The controls that buying and selling have alike, as the modal takes them. */

export type OrderMode = 'market' | 'limit';

const getOrderModeLabel = (mode: OrderMode): string =>
  mode === 'limit' ? t('trade.mode.limit', 'Limit') : t('trade.mode.market', 'Market');

export function orderModeControl(
  mode: OrderMode,
  onChange: (mode: OrderMode) => void,
  disabled: boolean,
): InputActionControl {
  return {
    key: 'mode',
    value: mode,
    options: (['market', 'limit'] as const).map((value) => ({ value, label: getOrderModeLabel(value) })),
    onValueChange: (value) => onChange(value === 'limit' ? 'limit' : 'market'),
    disabled,
  };
}

/** The text as typed, and beside it the price that will be sent. */
export function limitPriceField(
  { text, price }: Pick<LimitPrice, 'text' | 'price'>,
  state: Pick<InputActionField, 'active' | 'disabled' | 'onPress' | 'supportingText'>,
): InputActionField {
  return {
    key: 'limit',
    label: t('trade.limit.price', 'Limit price'),
    value: `$${text || '0'}`,
    unit: price > 0 ? formatExactCents(price) : undefined,
    testID: 'input-action.field.limit',
    ...state,
  };
}

/** For a limit order: whether it would earn the market's rewards. Null where the market pays none. */
export function rewardNotice(
  { isRewardMarket, detail, dailyRateLabel, isPotentiallyScoring }: PolymarketRewardPreview,
  userRewardLabel?: string,
): InputActionNotice | null {
  if (!isRewardMarket) return null;
  return {
    key: 'rewards',
    icon: 'gift-outline',
    tone: isPotentiallyScoring ? 'success' : 'neutral',
    message: [detail, userRewardLabel ?? dailyRateLabel].filter(Boolean).join(' · '),
  };
}
