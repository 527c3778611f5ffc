import type { PublicRecordTimeframe } from '@/core/social/records/publicRecord';
import { t } from '@/ui/language';

export const RECORD_TIMEFRAMES: readonly PublicRecordTimeframe[] = ['1D', '7D', '30D', 'ALL'];

/** "7D", "All". */
export const getRecordTimeframeLabel = (timeframe: PublicRecordTimeframe): string =>
  timeframe === 'ALL' ? t('trader.record.all', 'All') : timeframe;

export function getSpokenTimeframe(timeframe: PublicRecordTimeframe): string {
  switch (timeframe) {
    case '1D':
      return t('trader.record.oneDay', 'One day Record');
    case '7D':
      return t('trader.record.sevenDays', 'Seven day Record');
    case '30D':
      return t('trader.record.thirtyDays', '30 day Record');
    default:
      return t('trader.record.allTime', 'All time Record');
  }
}
