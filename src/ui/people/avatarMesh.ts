const AVATAR_PALETTE: readonly string[] = ['#27366B', '#664082', '#285F69', '#824556'];

const SHEEN = 'linear-gradient(145deg, rgba(255,255,255,0.16) 0%, transparent 55%)';

export interface Mesh {
  fill: string;
  /** CSS gradients, the topmost first. */
  layers: string[];
}

/** FNV-1a over code points. A plain `*` would lose the low bits. */
function hashToken(token: string): number {
  let hash = 2166136261;
  for (const character of token) hash = Math.imul(hash ^ (character.codePointAt(0) ?? 0), 16777619) >>> 0;
  return hash;
}

/** The colours of somebody without a photo: the same for one token on every screen, at every size. */
export function buildMesh(
  token: string,
  _size: number,
  { palette, sheen = true }: { palette?: readonly string[]; sheen?: boolean } = {},
): Mesh {
  const colors = palette?.length ? palette : AVATAR_PALETTE;
  const hash = hashToken(token);
  const [fill = '', second] = [colors[hash % colors.length], colors[(hash + 1) % colors.length]];
  const centre = `${15 + (hash % 70)}% ${15 + ((hash >>> 8) % 70)}%`;
  return {
    fill,
    layers: [
      ...(sheen ? [SHEEN] : []),
      `radial-gradient(circle at ${centre}, ${second} 0%, transparent 85%)`,
      `linear-gradient(${hash % 360}deg, ${fill} 0%, ${second} 100%)`,
    ],
  };
}

/** "@kiwi" is "KI", "green blue red" is "GR". */
export function getAvatarInitials(text: string): string {
  const words = text.trim().replace(/^@/, '').split(/\s+/).filter(Boolean);
  const [first, last] = [[...(words[0] ?? '?')], [...(words.at(-1) ?? '')]];
  return (words.length > 1 ? [first[0], last[0]] : first.slice(0, 2)).join('').toUpperCase();
}
