const REDACTED = '[redacted]';

/** Words that hardly a sentence does without, and that no seed phrase holds. */
const SENTENCE_WORDS =
  'the|and|not|but|for|with|from|was|were|are|has|had|been|did|does|could|would|should|cannot|its|your|which|while|after|failed';
const SEED_WORD = `(?!(?:${SENTENCE_WORDS})\\b)[a-z]{3,8}\\b`;

/**
 * What gives access to an account or a wallet, wherever it stands in a text. Each part that may begin anywhere has a
 * longest length: an error can carry a transaction's whole data, and the search must not freeze the screen.
 */
const secretParts: readonly (readonly [RegExp, string])[] = [
  [/\bBearer\s+[^\s"',]*/g, REDACTED],
  [/\beyJ[\w-]*\.[\w.-]*/g, REDACTED],
  // Whatever follows a link's path may be a ticket.
  [/\b([a-z][a-z\d+.-]{0,30}:\/\/[^\s?#"'<>]*)[?#][^\s"'<>]*/gi, '$1'],
  [
    /([?&#][\w.-]{0,60}(?:token|ticket|code|secret|key|signature|session|auth)[\w.-]{0,60}=)[^\s&"']+/gi,
    `$1${REDACTED}`,
  ],
  // A bare private key. Behind "0x" the same digits are a transaction's hash, which is public.
  [/\b[\da-f]{64}\b/gi, REDACTED],
  // Solana's secret keys; they cannot be told from its signatures.
  [/\b[1-9A-HJ-NP-Za-km-z]{86,88}\b/g, REDACTED],
  // Twelve or more short words in a row and nothing of a sentence: seed words.
  [new RegExp(`\\b${SEED_WORD}(?:[\\s,]+${SEED_WORD}){11,99}`, 'gi'), REDACTED],
];

const emailAddress = /[^\s@/"'<>]{1,64}@[^\s@/"'<>]{1,255}\.[a-z]{2,}/gi;
/** Parts of a crash report that only describe the program; changing them would hide where it failed. */
const technicalFields = new Set(['stacktrace', 'debug_meta', 'sdk', 'modules']);

export function redactSecretText(text: string): string {
  return secretParts.reduce((left, [part, replacement]) => left.replace(part, replacement), text);
}

/** A copy of a crash report, or a part of one, without secrets and e-mail addresses in its texts. */
export function redactSecrets<Value>(value: Value): Value {
  return redact(value, 0) as Value;
}

function redact(value: unknown, depth: number): unknown {
  if (typeof value === 'string') return redactSecretText(value).replace(emailAddress, REDACTED);
  if (depth > 12 || typeof value !== 'object' || value === null) return value;
  if (Array.isArray(value)) return value.map((item) => redact(item, depth + 1));
  const prototype = Object.getPrototypeOf(value);
  if (prototype !== Object.prototype && prototype !== null) return value;
  return Object.fromEntries(
    Object.entries(value).map(([key, entry]) => [
      key,
      technicalFields.has(key) ? entry : redact(entry, depth + 1),
    ]),
  );
}
