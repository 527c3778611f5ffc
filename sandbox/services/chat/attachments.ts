import { type Json, needText, Refusal, stableId } from '../../api.ts';
import { defineState, type Sandbox } from '../../sandbox.ts';
import type { Person } from '../../world/people/people.ts';
import type { Room } from './rooms.ts';
import type { Attachment } from './talk.ts';

const LARGEST_BYTES = 4 * 1024 * 1024;
const PREFIX = 'data:image/jpeg;base64,';

const uploads = defineState(() => new Map<string, Attachment>());

const invalid = (message: string) => new Refusal(400, 'invalid_image', message);

/** Width and height as the picture itself says; nothing for what is no JPEG. */
function jpegSize(bytes: Buffer): { width: number; height: number } | undefined {
  if (bytes.length < 4 || bytes.readUInt16BE(0) !== 0xffd8) return undefined;
  let at = 2;
  while (at + 9 <= bytes.length && bytes[at] === 0xff) {
    const marker = bytes.readUInt8(at + 1);
    // Frames begin with C0 to CF. Three of those markers are tables.
    if (marker >= 0xc0 && marker <= 0xcf && ![0xc4, 0xc8, 0xcc].includes(marker)) {
      return { height: bytes.readUInt16BE(at + 5), width: bytes.readUInt16BE(at + 7) };
    }
    at += 2 + bytes.readUInt16BE(at + 2);
  }
  return undefined;
}

/** Stores a picture for a message that follows. The same upload again finds the picture that is there. */
export function upload(sandbox: Sandbox, person: Person, room: Room, sent: Json): Attachment {
  const id = stableId('attachment', person.id, needText(sent, 'clientMsgId'));
  const before = uploads(sandbox).get(id);
  if (before) return before;
  const data = needText(sent, 'imageData');
  const jpeg = data.startsWith(PREFIX) ? Buffer.from(data.slice(PREFIX.length), 'base64') : Buffer.alloc(0);
  if (jpeg.length > LARGEST_BYTES) throw new Refusal(413, 'image_too_large', 'Images have at most 4 MB.');
  const size = jpegSize(jpeg);
  if (!size) throw invalid('Only JPEG images can be sent.');
  const attachment = { id, ownerId: person.id, roomId: room.id, ...size, jpeg: new Uint8Array(jpeg) };
  uploads(sandbox).set(id, attachment);
  return attachment;
}

export const findAttachment = (sandbox: Sandbox, id: string): Attachment | undefined =>
  uploads(sandbox).get(id);

/** The pictures that a message brings. Each belongs to one message of the person who uploaded it. */
export function attachmentsFor(sandbox: Sandbox, person: Person, room: Room, sent: unknown): Attachment[] {
  if (sent === undefined) return [];
  return (Array.isArray(sent) ? sent : [undefined]).map((id) => {
    const attachment = findAttachment(sandbox, String(id));
    if (attachment?.ownerId !== person.id || attachment.roomId !== room.id || attachment.isSent) {
      throw invalid('This image cannot be attached.');
    }
    return attachment;
  });
}
