import { serverNow } from '@/core/serverClock';
import type { CounterSignalSubmission } from '@/core/social/records/xpRecords';
import { keepDigits } from '@/ui/inputs/digits';

/** What somebody has typed about a source that speaks against a catalyst. */
export interface CounterSignalDraft {
  sourceUrl: string;
  /** "2026-01-31". */
  sourceDate: string;
  sourceFact: string;
  relevance: string;
}

export const LEAST_CHARACTERS = 20;
export const MOST_CHARACTERS = 280;

const CATALYST_ID = /^[a-z0-9][a-z0-9-]{0,119}:[a-z0-9][a-z0-9-]{0,119}$/i;
/** Nobody knows how a market ends. */
const PROMISES = /\b(proves?|guarantee[sd]?|certain(ly)?|will\s+resolve)\b/i;

export const isCatalystId = (id: string): boolean => CATALYST_ID.test(id);

/** What is sent; undefined while anything about it is wrong. */
export function validate({
  catalystId,
  ...draft
}: CounterSignalDraft & { catalystId: string }): CounterSignalSubmission | undefined {
  const sourceUrl = readPublicLink(draft.sourceUrl);
  const sourcePublishedAt = readPastDay(draft.sourceDate);
  const [sourceFact, relevance] = [draft.sourceFact.trim(), draft.relevance.trim()];
  if (!isCatalystId(catalystId) || !sourceUrl || !sourcePublishedAt) return undefined;
  if (![sourceFact, relevance].every(hasGoodLength) || PROMISES.test(`${sourceFact} ${relevance}`)) {
    return undefined;
  }
  return { catalystId, sourceUrl, sourcePublishedAt, sourceFact, relevance };
}

const hasGoodLength = ({ length }: string) => length >= LEAST_CHARACTERS && length <= MOST_CHARACTERS;

function readPublicLink(text: string): string | undefined {
  const url = URL.parse(text.trim());
  return url?.protocol === 'https:' && !url.username && !url.password ? url.href : undefined;
}

function readPastDay(day: string): string | undefined {
  if (!/^\d{4}-\d{2}-\d{2}$/.test(day)) return undefined;
  const date = new Date(`${day}T00:00:00.000Z`);
  if (!(date.getTime() <= serverNow())) return undefined;
  const text = date.toISOString();
  // Some engines read the 30th of February as a day in March.
  return text.startsWith(day) ? text : undefined;
}

/** Puts in the dashes, which a keyboard of digits lacks. */
export function formatTypedDay(typed: string): string {
  const digits = keepDigits(typed);
  return [digits.slice(0, 4), digits.slice(4, 6), digits.slice(6, 8)].filter(Boolean).join('-');
}
