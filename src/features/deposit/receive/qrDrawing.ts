import { create } from 'qrcode';

/** A QR code with round dots, for screens that have a logo in its middle. */
interface QRDrawing {
  dots: string;
  /** The three finder squares. Their rings need the fill rule "evenodd". */
  eyes: string;
  /** The light margin that scanners need on each side. */
  quietZone: number;
}

/** Corner radii: top left, top right, bottom right, bottom left. */
type Corners = readonly [number, number, number, number];

const EYE_MODULES = 7;
const QUIET_MODULES = 4;
const DOT_RADIUS = 4;
/** Neighbours overlap a little, so that no light line shows between them. */
const DOT_SCALE = 1.02;
const PUPIL_SCALE = 0.85;
const PUPIL_RADIUS = 12;
const ROUND = 20;

/** Draws a text on a square of the given side. The middle stays free: what is missing there can be restored. */
export function drawQRCode(text: string, side: number, freeRadius: number): QRDrawing {
  // A third of the code may be missing, which leaves room for the logo.
  const { size, data } = create(text, { errorCorrectionLevel: 'H' }).modules;
  const module = side / size;
  const eyeAt = size - EYE_MODULES;
  const isInEye = (x: number, y: number) =>
    (x < EYE_MODULES && (y < EYE_MODULES || y >= eyeAt)) || (x >= eyeAt && y < EYE_MODULES);
  const isFree = (x: number, y: number) =>
    Math.hypot((x + 0.5) * module - side / 2, (y + 0.5) * module - side / 2) < freeRadius + module / 2;

  let dots = '';
  for (let y = 0; y < size; y += 1) {
    for (let x = 0; x < size; x += 1) {
      if (!data[y * size + x] || isInEye(x, y) || isFree(x, y)) continue;
      dots += roundedSquare((x + 0.5) * module, (y + 0.5) * module, module * DOT_SCALE, all(DOT_RADIUS));
    }
  }
  // The corner towards the middle is square.
  const eyes = [
    drawEye(0, 0, module, [ROUND, ROUND, 0, ROUND]),
    drawEye(eyeAt, 0, module, [ROUND, ROUND, ROUND, 0]),
    drawEye(0, eyeAt, module, [ROUND, 0, ROUND, ROUND]),
  ];
  return { dots, eyes: eyes.join(''), quietZone: QUIET_MODULES * module };
}

const all = (radius: number): Corners => [radius, radius, radius, radius];
const mapCorners = ([a, b, c, d]: Corners, change: (radius: number) => number): Corners => [
  change(a),
  change(b),
  change(c),
  change(d),
];

function drawEye(column: number, row: number, module: number, corners: Corners): string {
  const x = (column + EYE_MODULES / 2) * module;
  const y = (row + EYE_MODULES / 2) * module;
  const inside = mapCorners(corners, (radius) => Math.max(0, radius - module));
  return [
    roundedSquare(x, y, EYE_MODULES * module, corners),
    roundedSquare(x, y, (EYE_MODULES - 2) * module, inside),
    roundedSquare(x, y, 3 * module * PUPIL_SCALE, all(PUPIL_RADIUS)),
  ].join('');
}

/** Around a middle point. A radius beyond half the side makes a circle. */
function roundedSquare(middleX: number, middleY: number, side: number, corners: Corners): string {
  const half = side / 2;
  const [a, b, c, d] = mapCorners(corners, (radius) => Math.min(radius, half));
  const [left, right, top, bottom] = [middleX - half, middleX + half, middleY - half, middleY + half];
  const short = (length: number) => Number(length.toFixed(2));
  const arc = (radius: number, x: number, y: number) =>
    `A${short(radius)} ${short(radius)} 0 0 1 ${short(x)} ${short(y)}`;
  return [
    `M${short(left + a)} ${short(top)}H${short(right - b)}`,
    arc(b, right, top + b),
    `V${short(bottom - c)}`,
    arc(c, right - c, bottom),
    `H${short(left + d)}`,
    arc(d, left, bottom - d),
    `V${short(top + a)}`,
    arc(a, left + a, top),
    'z',
  ].join('');
}
