import { formatDateAs } from '@/platform/formats';
import type { DailyBriefStoryItem } from './dailyBriefs';

/** "Mar 5". An issue belongs to the same day all over the world. */
export const formatBriefDate = (publishedAt: string): string =>
  formatDateAs(publishedAt, { month: 'short', day: 'numeric', timeZone: 'UTC' });

interface StoryPart {
  text: string;
  link?: DailyBriefStoryItem['inlineLinks'][number];
}

/** The text in pieces, with links where their labels first stand. A link that overlaps an earlier one is left out. */
export function splitStoryText({ text, inlineLinks }: DailyBriefStoryItem): StoryPart[] {
  const found = inlineLinks
    .map((link) => ({ link, start: text.indexOf(link.label) }))
    .filter(({ start }) => start >= 0)
    .sort((a, b) => a.start - b.start);
  const parts: StoryPart[] = [];
  let cursor = 0;
  for (const { link, start } of found) {
    if (start < cursor) continue;
    if (start > cursor) parts.push({ text: text.slice(cursor, start) });
    parts.push({ text: link.label, link });
    cursor = start + link.label.length;
  }
  if (cursor < text.length) parts.push({ text: text.slice(cursor) });
  return parts;
}
