import type { AssistantEventArtifact } from '@/core/predictions/assistant/assistantRecords';
import { t } from '@/ui/language';

export interface AssistantEventCoveragePresentation {
  /** The card is known to lack some of the event's markets. */
  partial: boolean;
  summary: string;
  /** What is left out. */
  note: string | null;
}

const readCount = (value: unknown): number | undefined =>
  typeof value === 'number' && Number.isInteger(value) && value >= 0 ? value : undefined;

const LONGEST_NOTE = 320;

function readNote(value: unknown): string | null {
  if (typeof value !== 'string') return null;
  const note = value.replace(/\s+/g, ' ').trim();
  if (note.length <= LONGEST_NOTE) return note || null;
  return `${note.slice(0, LONGEST_NOTE - 1).trimEnd()}…`;
}

/** Says how much of an event an answer has looked at. */
export function getAssistantEventCoveragePresentation(
  event: AssistantEventArtifact,
): AssistantEventCoveragePresentation {
  const shown = event.markets.length;
  const snapshot = readCount(event.snapshotMarketCount);
  const covered = readCount(event.coveredMarketCount);
  const displayed = readCount(event.displayedMarketCount);
  const open = readCount(event.openMarketCount);
  const isBelow = (count: number | undefined, whole: number | undefined) =>
    count !== undefined && whole !== undefined && count < whole;

  const isIncomplete =
    event.marketCoverage === 'partial' ||
    event.partial === true ||
    event.snapshotCatalogPartial === true ||
    isBelow(covered, snapshot);
  const hasMore =
    event.marketCoverage !== 'complete' &&
    (event.hasMoreMarkets === true || isBelow(displayed, snapshot) || isBelow(shown, open));

  const note = readNote(event.coverageNote);
  if (!isIncomplete && !hasMore) {
    const total = open ?? snapshot ?? shown;
    return { partial: false, summary: t('assistant.event.total', '{{total}} markets', { total }), note };
  }
  const omission =
    covered !== undefined && snapshot !== undefined
      ? t(
          'assistant.event.covered',
          '{{covered}} of {{snapshot}} snapshot markets were covered. Omitted child markets are not shown.',
          { covered, snapshot },
        )
      : t(
          'assistant.event.omitted',
          'Some child markets are omitted from this snapshot and were not analyzed here.',
        );
  return {
    partial: true,
    summary: t('assistant.event.partial', '{{shown}} shown · partial snapshot', { shown }),
    note: note ?? omission,
  };
}
