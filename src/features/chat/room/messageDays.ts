import { formatDateAs } from '@/platform/formats';
import type { ChatMessage } from '../chatRecords';

/** Messages of one author that follow each other this closely stand as one. */
const RUN_MS = 5 * 60_000;

/** The day on this device's calendar; empty for a time that can't be read. */
export function messageDay(createdAt: string | undefined): string {
  const date = new Date(createdAt ?? '');
  return Number.isNaN(date.getTime()) ? '' : `${date.getFullYear()}-${date.getMonth()}-${date.getDate()}`;
}

/** The label over the first message of a day. Nothing over the others. */
export function dayLabel({ createdAt }: ChatMessage, previous: ChatMessage | undefined): string | null {
  const day = messageDay(createdAt);
  if (day === '' || (previous && messageDay(previous.createdAt) === day)) return null;
  return formatDateAs(createdAt, {
    month: 'short',
    day: 'numeric',
    year: 'numeric',
  });
}

/** Whether a message goes on where its author's last one ended, and needs no name of its own. */
export function groupWithPrevious(message: ChatMessage, previous: ChatMessage | undefined): boolean {
  if (!previous || previous.authorId !== message.authorId) return false;
  const isSameDay = messageDay(message.createdAt) === messageDay(previous.createdAt);
  return isSameDay && Date.parse(message.createdAt) - Date.parse(previous.createdAt) < RUN_MS;
}

/** "2:05 PM"; empty for a time that can't be read. */
export const messageTime = (createdAt: string): string =>
  formatDateAs(createdAt, { hour: 'numeric', minute: '2-digit' });
