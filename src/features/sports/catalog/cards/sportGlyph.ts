/** The glyph of a sport in the Material Community Icons. Ids are the feed's, such as "ncaa-football". */
export function getSportGlyph(sportId: string | undefined): string {
  const id = (sportId ?? '').toLowerCase();
  return GLYPHS.find(([clue]) => id.includes(clue))?.[1] ?? 'trophy';
}

const GLYPHS = [
  ['tennis', 'tennis'],
  ['basket', 'basketball'],
  ['base', 'baseball'],
  ['cricket', 'cricket'],
  ['hockey', 'hockey-sticks'],
  ['football', 'football'],
  ['nfl', 'football'],
  ['soccer', 'soccer'],
] as const;
