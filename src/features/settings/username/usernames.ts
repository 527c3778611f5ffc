export const USERNAME_MIN_LENGTH = 3;
export const USERNAME_MAX_LENGTH = 10;

/** Letters that are no others with an accent. */
const PLAIN_LETTERS: Record<string, string> = { ı: 'i', ß: 'ss', æ: 'ae', œ: 'oe', ø: 'o', ł: 'l', đ: 'd' };

/** Without an "@" in front and whatever a name can't hold: "Lucía" is "lucia". */
const clean = (text: string): string =>
  text
    .replace(/^@/, '')
    .normalize('NFKD')
    .toLowerCase()
    .replace(/[ıßæœøłđ]/g, (letter) => PLAIN_LETTERS[letter] ?? '')
    .replace(/[^a-z0-9_]/g, '');

/** What somebody types, as the name that it could be. */
export const normalizeUsernameInput = (text: string): string => clean(text).slice(0, USERNAME_MAX_LENGTH);

export const isUsernameLongEnough = (name: string): boolean => name.length >= USERNAME_MIN_LENGTH;

/** Somebody's name on X, if it can be their name here as it is; else an empty text. */
export function getXUsernameSuggestion(xUsername: string | undefined): string {
  const handle = (xUsername ?? '').replace(/^@/, '');
  const name = normalizeUsernameInput(handle);
  return name.length === handle.length && isUsernameLongEnough(name) ? name : '';
}

/** Names like this one. Whether they are free, only the backend knows. */
export function buildUsernameCandidates(seed: string, excluded = ''): string[] {
  const base = clean(seed);
  const candidates = [
    ...(base.length > USERNAME_MAX_LENGTH ? [base.slice(0, USERNAME_MAX_LENGTH)] : []),
    `${base.slice(0, USERNAME_MAX_LENGTH - 2)}_x`,
    ...[1, 2, 3, 4].map((digit) => `${base.slice(0, USERNAME_MAX_LENGTH - 1)}${digit}`),
  ];
  return [...new Set(candidates)].filter((name) => isUsernameLongEnough(name) && name !== excluded);
}
