import { getExplorerTxUrl } from '@/core/assets/manifest/explorerUrls';
import type { ComboActivityEntry } from '@/core/positions/combos/comboRecords';
import type { Translate } from '@/ui/language';
import { formatMoment } from '../combo/momentText';

interface ComboActivityTexts {
  label: string;
  /** In dollars. */
  amount: number | undefined;
  time: string | undefined;
  /** The transaction in the block explorer. */
  url: string | undefined;
}

export function getComboActivityTexts(entry: ComboActivityEntry, t: Translate): ComboActivityTexts {
  const { amountUsdc, payoutUsdc, timestamp, txDttm, txHash } = entry;
  const kind = (entry.side ?? entry.eventKind)?.toUpperCase();
  return {
    label: getLabel(kind, t),
    amount: kind === 'REDEEM' ? payoutUsdc : (amountUsdc ?? payoutUsdc),
    time: formatMoment(timestamp || txDttm),
    url: getTransactionUrl(txHash),
  };
}

function getLabel(kind: string | undefined, t: Translate): string {
  switch (kind) {
    case 'BUY':
      return t('sheets.predictionPositionDetails.comboActivity.buy', 'Bought Combo');
    case 'SELL':
      return t('sheets.predictionPositionDetails.comboActivity.sell', 'Sold Combo');
    case 'REDEEM':
      return t('sheets.predictionPositionDetails.comboActivity.redeem', 'Claimed payout');
    case 'MERGE':
      return t('sheets.predictionPositionDetails.comboActivity.merge', 'Merged shares');
    default:
      return t('sheets.predictionPositionDetails.comboActivity.split', 'Combo updated');
  }
}

/** None for anything that is no transaction hash: it becomes a part of the link. */
function getTransactionUrl(hash: string | undefined): string | undefined {
  return hash && /^0x[0-9a-f]{64}$/i.test(hash) ? getExplorerTxUrl(hash, 'polygon') || undefined : undefined;
}
