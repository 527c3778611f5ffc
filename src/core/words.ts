/** Letters that are no accented ones, as feeds write them where they have no such letter. */
const PLAIN_LETTERS: Readonly<Partial<Record<string, string>>> = {
  ø: 'o',
  ł: 'l',
  đ: 'd',
  ð: 'd',
  ı: 'i',
  æ: 'ae',
  œ: 'oe',
  ß: 'ss',
  þ: 'th',
};

/**
 * A text as bare words: "Saint-Étienne" reads "saint etienne", "Bodø/Glimt" "bodo glimt", "O/U 2.5" "o u 2 5". Other
 * alphabets keep their letters.
 */
export const normalizeWords = (text: string | null | undefined): string =>
  (text ?? '')
    .normalize('NFD')
    .replace(/[\u0300-\u036f]/g, '')
    .toLowerCase()
    .replace(/[øłđðıæœßþ]/g, (letter) => PLAIN_LETTERS[letter] ?? letter)
    .replace(/[^\p{L}\p{M}\p{Nd}]+/gu, ' ')
    .trim();

/** Whether the words stand in the text, whole and side by side: "Dallas" does not contain "LA". */
export function containsWords(text: string | null | undefined, words: string | null | undefined): boolean {
  const wanted = normalizeWords(words);
  return wanted !== '' && ` ${normalizeWords(text)} `.includes(` ${wanted} `);
}
