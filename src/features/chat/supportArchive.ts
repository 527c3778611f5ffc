import * as v from 'valibot';
import { parseJson } from '@/core/records';
import { validItems } from '@/core/schemas';
import { personHome } from '@/core/stores/homes';
import type { ChatRoomId } from './chatRooms';

/** The support rooms that somebody of the staff has put aside. Only their device knows; a sign-out removes the list. */
const ARCHIVE_KEY = 'chat-support-archive';

export function readArchivedRooms(): ChatRoomId[] {
  const saved = v.safeParse(validItems(v.string()), parseJson(personHome.fast.getItem(ARCHIVE_KEY) ?? ''));
  return saved.success ? saved.output : [];
}

export function saveArchivedRooms(roomIds: readonly ChatRoomId[]): void {
  try {
    personHome.fast.setItem(ARCHIVE_KEY, JSON.stringify(roomIds));
  } catch {
    // On a full device it lasts until the app ends.
  }
}
