const UNREADABLE = 0xfffd;
const BYTE_ORDER_MARK = 0xfeff;
/** How many characters are joined at once; an engine takes only so many arguments. */
const PORTION = 4096;

/** A `TextDecoder` for whole UTF-8 texts, which is all that the app and its libraries decode. */
export class Utf8Decoder implements TextDecoder {
  readonly encoding = 'utf-8';
  readonly fatal: boolean;
  readonly ignoreBOM: boolean;

  constructor(label = 'utf-8', { fatal = false, ignoreBOM = false }: TextDecoderOptions = {}) {
    if (!/^\s*utf-?8\s*$/i.test(label)) throw new RangeError(`Unsupported encoding: ${label}`);
    this.fatal = fatal;
    this.ignoreBOM = ignoreBOM;
  }

  decode(input?: AllowSharedBufferSource | null, { stream = false }: TextDecodeOptions = {}): string {
    if (stream) throw new TypeError('Texts in parts are not supported');
    const points = readCodePoints(toBytes(input));
    if (this.fatal && points.includes(-1)) throw new TypeError('The text is not valid UTF-8');
    if (!this.ignoreBOM && points[0] === BYTE_ORDER_MARK) points.shift();
    let text = '';
    for (let start = 0; start < points.length; start += PORTION) {
      const portion = points.slice(start, start + PORTION);
      text += String.fromCodePoint(...portion.map((point) => (point < 0 ? UNREADABLE : point)));
    }
    return text;
  }
}

function toBytes(input: AllowSharedBufferSource | null | undefined): Uint8Array {
  if (!input) return new Uint8Array();
  return ArrayBuffer.isView(input)
    ? new Uint8Array(input.buffer, input.byteOffset, input.byteLength)
    : new Uint8Array(input);
}

/** The characters' numbers, with -1 for each piece that is none. */
function readCodePoints(bytes: Uint8Array): number[] {
  const points: number[] = [];
  for (let at = 0; at < bytes.length; ) {
    const first = bytes[at] ?? 0;
    at += 1;
    if (first < 0x80) {
      points.push(first);
      continue;
    }
    let missing = countFollowing(first);
    let point = missing > 0 ? first & (0x3f >> missing) : -1;
    // The second byte's range leaves out needlessly long forms, halves of pairs and numbers beyond the last character.
    let least = first === 0xe0 ? 0xa0 : first === 0xf0 ? 0x90 : 0x80;
    let most = first === 0xed ? 0x9f : first === 0xf4 ? 0x8f : 0xbf;
    for (; missing > 0; missing -= 1) {
      const next = bytes[at];
      if (next === undefined || next < least || next > most) {
        point = -1;
        break;
      }
      point = (point << 6) | (next & 0x3f);
      [least, most] = [0x80, 0xbf];
      at += 1;
    }
    points.push(point);
  }
  return points;
}

/** How many bytes belong to this first one; 0 when no character begins with it. */
function countFollowing(first: number): number {
  if (first >= 0xc2 && first <= 0xdf) return 1;
  if (first >= 0xe0 && first <= 0xef) return 2;
  return first >= 0xf0 && first <= 0xf4 ? 3 : 0;
}
