import { selectIsBalanceHidden, usePortfolioStore } from '@/core/assets/portfolio/portfolioStore';
import type { ComboPositionLeg, PredictionPosition } from '@/core/positions/predictionPosition';
import { useTranslation } from '@/ui/language';
import { usePositionActions } from '../actions/usePositionActions';
import { HeldComboCard } from '../combo/HeldComboCard';
import { usePositionOrders, withLockedShares } from '../details/usePositionOrders';
import { getListRowAction, getListRowModel } from './listRow';
import { hasPositionButtons, PositionButtons } from './PositionButtons';
import { PredictionPositionListRow } from './PredictionPositionListRow';
import { PredictionPositionSummary } from './PredictionPositionSummary';

interface PositionAssetRowProps {
  position: PredictionPosition;
  /** In the position's own sheet, where there is room for all of it. Otherwise it is a compact row. */
  embedded?: boolean;
  isFirst?: boolean;
  isLast?: boolean;
  onPress?: () => void;
  onComboLegPress?: (leg: ComboPositionLeg) => void;
  hideComboActions?: boolean;
}

/** One position of any kind, with what can be done about it. */
export function PositionAssetRow({ position, embedded = false, ...props }: PositionAssetRowProps) {
  const { t } = useTranslation();
  const hidden = usePortfolioStore(selectIsBalanceHidden);
  const { orders } = usePositionOrders(position);
  const actions = usePositionActions(withLockedShares(position, orders), { fromSheet: embedded });
  if (!embedded) {
    return (
      <PredictionPositionListRow
        model={getListRowModel(position, actions, hidden, t)}
        action={getListRowAction(position, actions, t)}
        isFirst={props.isFirst}
        isLast={props.isLast}
        onPress={props.onPress}
      />
    );
  }
  if (position.isCombo) {
    return (
      <HeldComboCard
        position={position}
        actions={actions}
        onPress={props.onPress}
        onLegPress={props.onComboLegPress}
        hideActions={props.hideComboActions}
      />
    );
  }
  return (
    <PredictionPositionSummary position={position} livePrice={actions.livePrice}>
      {hasPositionButtons(actions) && (
        <PositionButtons actions={actions} outcomeLabel={position.outcomeLabel} />
      )}
    </PredictionPositionSummary>
  );
}
