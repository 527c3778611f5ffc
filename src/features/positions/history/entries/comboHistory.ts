import { type ComboActivityEntry, getComboTitle } from '@/core/positions/combos/comboRecords';
import { t } from '@/ui/language';
import type { PolymarketActivity } from '../historyRecords';

/** What happened to a combo, by its own feed's word for it. Any other word is a split. */
const KINDS: Record<string, Pick<PolymarketActivity, 'type' | 'side' | 'activityLabel'>> = {
  BUY: { type: 'TRADE', side: 'BUY', activityLabel: 'Combo Buy' },
  SELL: { type: 'TRADE', side: 'SELL', activityLabel: 'Combo Sell' },
  REDEEM: { type: 'REDEEM', activityLabel: 'Combo Redeem' },
  MERGE: { type: 'MERGE', activityLabel: 'Combo Merge' },
};
const SPLIT = { type: 'SPLIT', activityLabel: 'Combo Split' };

/** Lists a combo's activity among that of plain markets. */
export function comboActivityToPolymarketActivity(record: ComboActivityEntry): PolymarketActivity {
  const kind = KINDS[(record.side || record.eventKind || '').toUpperCase()] ?? SPLIT;
  const lead = record.legs?.find(({ market }) => market)?.market;
  return {
    ...kind,
    proxyWallet: record.userAddress,
    timestamp: record.timestamp,
    conditionId: record.comboConditionId,
    size: record.amountUsdc ?? record.payoutUsdc,
    usdcSize: kind.type === 'REDEEM' ? record.payoutUsdc : record.amountUsdc,
    transactionHash: record.txHash,
    asset: record.comboPositionId,
    title: getComboTitle(record.legs),
    icon: lead?.iconUrl ?? lead?.imageUrl ?? lead?.event?.eventImage,
    eventSlug: lead?.event?.eventSlug ?? lead?.slug,
    outcome: t('prediction.combo.badge', 'Combo'),
    platformLabel: 'Polymarket Combos',
    isCombo: true,
  };
}
