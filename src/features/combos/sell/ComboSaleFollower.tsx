import { useComboSaleStore } from './comboSales';
import { useFollowedSale } from './useFollowedSale';

/** Follows the sales of combos while their sheet is closed, also after a restart. */
export function ComboSaleFollower() {
  const pending = useComboSaleStore((sales) => sales.pending);
  return Object.keys(pending).map((id) => <FollowedSale key={id} comboPositionId={id} />);
}

function FollowedSale({ comboPositionId }: { comboPositionId: string }): null {
  useFollowedSale(comboPositionId);
  return null;
}
