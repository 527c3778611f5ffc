import { useComboSaleStore } from './comboSales';
import { useFollowedSale } from './useFollowedSale';

/** Follows the sales of combos while their sheet is closed, also after a restart. */
export function ComboSaleFollower() {
  const pending = useComboSaleStore((sales) => sales.pending);
  return Object.keys(pending).map((key) => <FollowedSale key={key} saleKey={key} />);
}

function FollowedSale({ saleKey }: { saleKey: string }): null {
  useFollowedSale(saleKey);
  return null;
}
