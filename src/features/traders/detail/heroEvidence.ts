import type {
  PolymarketPublicRecord,
  PublicRecordMetric,
  PublicRecordTimeframe,
} from '@/core/social/records/publicRecord';
import { formatNumber } from '@/platform/formats';
import type { Translate } from '@/ui/language';
import { formatMetricValue } from '../publicRecord/formatMetric';

export interface PublicRecordHeroEvidence {
  primary:
    | { kind: 'public_net_pnl'; value: number }
    | { kind: 'active_positions'; value: number }
    | { kind: 'building' };
  hitRate: number | null;
  publicVolume: number | null;
  resolvedCalls: number | null;
}

function parseNumeric(metric: PublicRecordMetric | undefined): number | null {
  const value = metric?.availability === 'available' ? metric.value : null;
  return typeof value === 'number' && Number.isFinite(value) ? value : null;
}

/** The strongest thing that is known of a wallet. */
export function buildPublicRecordHeroEvidence(
  record: PolymarketPublicRecord | undefined,
  activePositionsCount: number | undefined,
): PublicRecordHeroEvidence {
  const metrics = record?.metrics;
  const netPnl = parseNumeric(metrics?.publicNetPnl);
  const hasPositions = Number.isFinite(activePositionsCount) && Number(activePositionsCount) > 0;
  return {
    primary:
      netPnl !== null
        ? { kind: 'public_net_pnl', value: netPnl }
        : hasPositions
          ? { kind: 'active_positions', value: Number(activePositionsCount) }
          : { kind: 'building' },
    hitRate: parseNumeric(metrics?.hitRate),
    publicVolume: parseNumeric(metrics?.publicVolume),
    resolvedCalls: parseNumeric(metrics?.resolvedCalls),
  };
}

/** The headline of a trader's page. What was made reads as in the record below it. */
export function getHeroHeadline(
  { primary }: Pick<PublicRecordHeroEvidence, 'primary'>,
  record: PolymarketPublicRecord | undefined,
  timeframe: PublicRecordTimeframe,
  t: Translate,
): { label: string; value: string } {
  switch (primary.kind) {
    case 'public_net_pnl':
      return {
        label: netPnlLabel(timeframe, t),
        value: formatMetricValue({ key: 'publicNetPnl', unit: 'usd', value: primary.value }, ''),
      };
    case 'active_positions':
      return {
        label: t('trader.hero.activePositions', 'Active positions'),
        value: formatNumber(primary.value),
      };
    default:
      return {
        label: netPnlLabel(timeframe, t),
        value:
          record?.metrics.publicNetPnl.availability === 'building'
            ? t('trader.record.building', 'Building')
            : t('trader.record.unavailable', 'Unavailable'),
      };
  }
}

function netPnlLabel(timeframe: PublicRecordTimeframe, t: Translate): string {
  switch (timeframe) {
    case '1D':
      return t('trader.hero.day', 'Net P&L, last day');
    case '7D':
      return t('trader.hero.week', 'Net P&L, last 7 days');
    case '30D':
      return t('trader.hero.month', 'Net P&L, last 30 days');
    default:
      return t('trader.hero.allTime', 'Net P&L, all time');
  }
}
