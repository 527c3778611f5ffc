import { defineState, type Sandbox } from '../../sandbox.ts';
import { MINUTE } from './catalogue/worldModel.ts';

/**
 * The backend's own connection to the venue's market feed. It breaks for a few seconds now and then, while every app
 * stays connected to the backend.
 */

const FIRST_BREAK_AFTER = 7.5 * MINUTE;
const BREAK_EVERY = 25 * MINUTE;
const BREAK_MS = 5000;

const feed = defineState((sandbox) => ({ since: sandbox.now(), brokenUntil: 0 }));

/** Breaks the connection for so long, or until it is mended with 0. */
export function breakVenueFeed(sandbox: Sandbox, forMs = Number.POSITIVE_INFINITY): void {
  feed(sandbox).brokenUntil = sandbox.now() + forMs;
}

export function isVenueFeedConnected(sandbox: Sandbox): boolean {
  const { since, brokenUntil } = feed(sandbox);
  const now = sandbox.now();
  const sinceBreak = now - since - FIRST_BREAK_AFTER;
  return now >= brokenUntil && (sinceBreak < 0 || sinceBreak % BREAK_EVERY >= BREAK_MS);
}
