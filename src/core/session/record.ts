import { isRecord, parseJson, parseNumeric, readText, type UnknownRecord } from '@/core/records';

/** The renewable session as it is stored; the order of the fields is the order of the stored text. */
export interface SessionRecord {
  version: 1;
  /** The person's id. */
  subject: string;
  /** Empty when unknown. */
  email: string;
  sid: string;
  access: string;
  refresh: string | null;
  /** The refresh request that is under way or last failed; it is sent again unchanged until one succeeds. */
  refreshRequestId: string | null;
  /** Milliseconds since the epoch, by this device's clock. */
  expiresAt: number;
}

const DEFAULT_LIFETIME_SECONDS = 900;

/** What an access token says about itself. Its signature is the service's business, not ours. */
export function decodeMpcToken(token: unknown): UnknownRecord | null {
  if (typeof token !== 'string') return null;
  const parts = token.split('.');
  const payload = parts[1];
  if (parts.length !== 3 || !payload) return null;
  try {
    const base64 = payload.replaceAll('-', '+').replaceAll('_', '/');
    const bytes = Uint8Array.from(atob(base64.padEnd(Math.ceil(base64.length / 4) * 4, '=')), (character) =>
      character.charCodeAt(0),
    );
    const claims = parseJson(new TextDecoder().decode(bytes));
    return typeof claims === 'object' && claims !== null ? (claims as UnknownRecord) : null;
  } catch {
    return null;
  }
}

/** Whom a token belongs to; ids may be written as numbers. */
export function subjectOf(claims: UnknownRecord | null): string | undefined {
  const subject = claims?.sub ?? claims?.userId;
  return typeof subject === 'number' ? String(subject) : typeof subject === 'string' ? subject : undefined;
}

/** The record for a token answer, or null when the token doesn't describe a renewable session. */
export function toRecord(
  access: string,
  refresh: string | null | undefined,
  expiresIn: unknown,
  fallback: { subject?: string; email?: string } = {},
): SessionRecord | null {
  const claims = decodeMpcToken(access);
  const subject = subjectOf(claims) ?? fallback.subject;
  const sid = readText(claims?.sid);
  if (!subject || !sid) return null;
  const lifetime = parseNumeric(expiresIn) ?? 0;
  return {
    version: 1,
    subject,
    email: typeof claims?.email === 'string' ? claims.email : (fallback.email ?? ''),
    sid,
    access,
    refresh: refresh || null,
    refreshRequestId: null,
    expiresAt: Date.now() + (lifetime > 0 ? lifetime : DEFAULT_LIFETIME_SECONDS) * 1000,
  };
}

/** A stored record, or null for text that is no version-1 record. */
export function readSessionRecord(text: string): SessionRecord | null {
  const stored = parseJson(text);
  if (!isRecord(stored) || stored.version !== 1) return null;
  const { subject, email, sid, access, refresh, refreshRequestId, expiresAt } = stored;
  if (typeof subject !== 'string' || typeof sid !== 'string' || typeof access !== 'string') return null;
  if (typeof expiresAt !== 'number') return null;
  return {
    version: 1,
    subject,
    email: typeof email === 'string' ? email : '',
    sid,
    access,
    refresh: typeof refresh === 'string' ? refresh : null,
    refreshRequestId: typeof refreshRequestId === 'string' ? refreshRequestId : null,
    expiresAt,
  };
}
