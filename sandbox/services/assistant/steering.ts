import { defineState, type Sandbox } from '../../sandbox.ts';

export const ASSISTANT_MISHAPS = [
  /** The next answer breaks off with an error. */
  'failed-turn',
  /** Its socket is cut in the middle; the rest is there for whoever comes back. */
  'cut',
  /** Half of it is sent twice. */
  'repeated-events',
  /** Broken and foreign events stand among its own. */
  'malformed-events',
  /** The actions that it prepares have lapsed already. */
  'expired-draft',
  /** Its text shows images and links to pages that are none of its sources. */
  'images-and-links',
] as const;
export type AssistantMishap = (typeof ASSISTANT_MISHAPS)[number];

/** What a test or a person at the controls wants of the assistant. */
export const assistantSteering = defineState(() => ({
  /** Each strikes once, all that wait at the same answer. */
  mishaps: [] as AssistantMishap[],
  /** Nobody gets a session. */
  isOff: false,
  /** Between two pieces of an answer. 0 sends it at once. */
  pauseMs: 50,
}));

/** What is to go wrong with the answer that begins now. */
export function takeMishaps(sandbox: Sandbox): ReadonlySet<AssistantMishap> {
  const steering = assistantSteering(sandbox);
  const due = new Set(steering.mishaps);
  steering.mishaps = [];
  return due;
}
