/*
 * Reduces the resolution records of an event's markets to one phase, one line of text and one
 * leading record. The checks run from final to open, and the order matters: a finished event
 * returns before proposals are looked at, and the market's own status decides between open and
 * waiting when no proposal is under way.
 */
import { sayOutcome } from '@/core/markets/texts/outcomeTexts';
import type { MarketResolution } from '@/core/predictions/discovery/marketDetail';
import { t } from '@/ui/language';

export interface ResolutionSummary {
  phase: 'open' | 'resolving' | 'resolved';
  statusText?: string;
  /** The record that speaks for the event: the one that says "Yes", else the first. */
  lead?: MarketResolution;
  disputed: boolean;
}

const CONTESTED: readonly string[] = ['challenged', 'disputed', 'arbitration'];
/**
 * Contains the contested states too, so a disputed record also counts as active.
 */
const UNDER_WAY: readonly string[] = ['proposed', 'reproposed', ...CONTESTED];

/**
 * How far an event's result has come. Markets that still trade have no record, so `marketCount` says how many
 * the event has: one answer that was ruled out early does not decide it.
 */
export function summarizeResolution(
  entries: readonly (MarketResolution | null | undefined)[] | null | undefined,
  marketStatus: string | null | undefined,
  marketCount: number,
): ResolutionSummary {
  // A record without a status is dropped here and does not count as known.
  const known = (entries ?? []).filter(
    (entry): entry is MarketResolution => typeof entry?.status === 'string',
  );
  const resolved = known.filter(({ status }) => status === 'resolved');
  const active = known.filter(({ status }) => UNDER_WAY.includes(status));

  // One "No" among three markets gives 1 >= 3, so the event goes on. The 1 keeps an event without
  // records from passing as 0 >= 0. A market status of "resolved" is enough by itself, and then
  // there may be no lead.
  if (marketStatus === 'resolved' || resolved.length >= Math.max(known.length, marketCount, 1)) {
    const lead = resolved.find(({ finalOutcome }) => finalOutcome === 'Yes') ?? resolved[0];
    return {
      phase: 'resolved',
      statusText: lead?.finalOutcome
        ? t('market.result.resolvedAs', 'Resolved: {{outcome}}', {
            outcome: sayOutcome(lead.finalOutcome, t),
          })
        : t('prediction.discovery.status.resolved', 'Resolved'),
      lead,
      disputed: resolved.some(({ wasDisputed }) => wasDisputed),
    };
  }
  if (active.length === 0) {
    const hasEnded = marketStatus === 'closed' || marketStatus === 'awaiting_resolution';
    return hasEnded
      ? {
          phase: 'resolving',
          statusText: t('scoreboard.awaitingResult', 'Awaiting result'),
          disputed: false,
        }
      : { phase: 'open', disputed: false };
  }
  const lead = active.find(({ proposedOutcome }) => proposedOutcome === 'Yes') ?? active[0];
  // One contested record is enough, even when the lead is another one.
  if (active.some(({ status }) => CONTESTED.includes(status))) {
    const statusText = t('market.badge.disputed', 'Disputed');
    return { phase: 'resolving', statusText, lead, disputed: true };
  }
  // Nothing is contested now, so this tells of a dispute that came before the present proposal.
  const disputed = active.some(({ wasDisputed }) => wasDisputed);
  const statusText = disputed
    ? t('market.result.disputedBefore', 'Proposed · disputed before')
    : t('market.result.undisputed', 'Proposed · no disputes');
  return { phase: 'resolving', statusText, lead, disputed };
}
