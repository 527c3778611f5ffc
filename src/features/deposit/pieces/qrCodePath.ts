import { create } from 'qrcode';

/** The QR code of one text, ready to draw. */
export interface QRCodePathData {
  /** The text that it holds. */
  address: string;
  /** In module units. */
  pathData: string;
  /** Modules per side. */
  qrCodeSize: number;
}

/** One rectangle for each run of dark modules: a code is one path, not a thousand squares. */
export function buildQRCodePath(modules: ArrayLike<unknown>, size: number): string {
  let path = '';
  for (let y = 0; y < size; y += 1) {
    for (let x = 0; x < size; x += 1) {
      const start = x;
      while (x < size && modules[y * size + x]) x += 1;
      if (x > start) path += `M${start} ${y}h${x - start}v1H${start}z`;
    }
  }
  return path;
}

const MOST_KEPT = 8;
const kept = new Map<string, QRCodePathData>();

/** Null when there is nothing to draw. Codes are kept, so that going back to a network shows its code at once. */
export function createQRCodePathData(text: string): QRCodePathData | null {
  const known = kept.get(text);
  if (known) return known;
  const { size, data } = create(text, { errorCorrectionLevel: 'L' }).modules;
  const pathData = buildQRCodePath(data, size);
  if (!pathData) return null;
  const made = { address: text, pathData, qrCodeSize: size };
  kept.set(text, made);
  const [oldest] = kept.keys();
  if (kept.size > MOST_KEPT && oldest !== undefined) kept.delete(oldest);
  return made;
}
