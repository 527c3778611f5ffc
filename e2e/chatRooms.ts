/*
 * Finds visible messages on the page by their text, and reads what the sandbox holds for a room.
 */
import type { Page } from '@playwright/test';
import type { Sandbox } from '../sandbox/sandbox.ts';
import { findRoom } from '../sandbox/services/chat/rooms.ts';
import { talkIn } from '../sandbox/services/chat/talk.ts';

export const withText = (page: Page, text: string) =>
  page.getByTestId('chat.message').filter({ hasText: text, visible: true });

/** All that stands in a room of the sandbox. */
export function talk(sandbox: Sandbox, name: string) {
  const room = findRoom(sandbox, name);
  // A mistyped name fails here instead of passing for an empty room.
  if (!room) throw new Error(`There is no room ${name}`);
  return talkIn(sandbox, room);
}
