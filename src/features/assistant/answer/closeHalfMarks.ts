/** The text of an answer that is still coming in, or was cut off, without the marks of bold words and links that are only half there. */
export function closeHalfMarks(text: string): string {
  const shown = text
    // "[title](htt", "[title]" and "[tit"
    .replace(/\[([^[\]\n]*)(?:\](?:\([^()\n]*)?)?$/, '$1')
    .replace(/\*+$/, '')
    .trimEnd();
  const paragraph = shown.slice(shown.lastIndexOf('\n') + 1);
  const isBoldOpen = paragraph.split('**').length % 2 === 0;
  return isBoldOpen ? `${shown}**` : shown;
}
