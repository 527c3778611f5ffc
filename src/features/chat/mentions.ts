/** People named in a message: "@" and 2 to 32 characters. A full stop or dash behind a handle ends the sentence. */
const MENTION = /@[A-Za-z0-9_.-]{1,31}[A-Za-z0-9_]/g;
const MENTION_PIECE = new RegExp(`(${MENTION.source})`);
/** A handle that is still being typed, up to the caret. */
const TYPED_MENTION = /@([A-Za-z0-9_.-]*)$/;

export interface TextSelection {
  start: number;
  end: number;
}

const clamp = (place: number, least: number, most: number) => Math.min(Math.max(place, least), most);

/** What follows the "@" before the caret; null when no handle is being typed there. */
export function currentMentionQuery(text: string, caret: number): string | null {
  return TYPED_MENTION.exec(text.slice(0, clamp(caret, 0, text.length)))?.[1] ?? null;
}

/** Puts a person's whole handle in place of what was typed of it, or at the caret. */
export function replaceCurrentMention(
  text: string,
  selection: TextSelection,
  username: string,
): { value: string; caret: number } {
  const start = clamp(selection.start, 0, text.length);
  const before = text.slice(0, start).replace(TYPED_MENTION, '');
  const upToCaret = `${before}@${username} `;
  return { value: upToCaret + text.slice(clamp(selection.end, start, text.length)), caret: upToCaret.length };
}

/** Each handle once, in lower case and without its "@". */
export function extractMentionHandles(body: string): string[] {
  return [...new Set((body.match(MENTION) ?? []).map((mention) => mention.slice(1).toLowerCase()))];
}

/** The ids of those who were picked and are still mentioned. `picked` has an id for each handle. */
export function selectedMentionIdsForBody(body: string, picked: Readonly<Record<string, string>>): string[] {
  const handles = new Set(extractMentionHandles(body));
  const mentioned = Object.entries(picked).filter(([handle, id]) => id && handles.has(handle.toLowerCase()));
  return [...new Set(mentioned.map(([, id]) => id))];
}

/** A message cut around its mentions. Plain text and mentions take turns, so a plain piece may be empty. */
export function splitMentionText(body: string): { text: string; mention: boolean }[] {
  if (body === '') return [];
  return body.split(MENTION_PIECE).map((text, index) => ({ text, mention: index % 2 === 1 }));
}
