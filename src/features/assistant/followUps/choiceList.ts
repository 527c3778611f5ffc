/**
 * Finds the short list of options that an answer ends by asking about. The closing question is
 * tested first, and it must be the last thing in the trimmed answer. The lines are then gathered
 * into lists, the last list wins, and its items lose their markdown before they are counted.
 */
const CLOSING_QUESTION = new RegExp(
  String.raw`\b(?:${[
    'which(?: one| option)? (?:do|would) you (?:want|prefer|like)',
    'what do you want me to do',
    'what would you like me to do',
    'how would you like to proceed',
    'choose one',
    'choose an option',
  ].join('|')})[?.:]?$`,
  'i',
);
const LIST_LINE = /^\s*(?:[-*•]|\d+[.)]|[a-c][.)])\s+(\S.*)$/i;
const CONTINUATION = /^\s{2,}\S/;

/** The options between which an answer asks the person to choose at its end; none unless there are 2 or 3. */
export function extractChoiceList(answer: string): string[] {
  if (!CLOSING_QUESTION.test(answer.trimEnd())) return [];
  let items: string[] = [];
  let last: string[] = [];
  for (const line of answer.split(/\r?\n/)) {
    const item = LIST_LINE.exec(line)?.[1];
    if (item !== undefined) {
      items.push(item);
    } else if (items.length > 0 && CONTINUATION.test(line)) {
      // An indented line belongs to the item above: "a) Alpha" followed by "   and more" becomes
      // "Alpha and more".
      items.push(`${items.pop()} ${line.trim()}`);
    } else if (items.length > 0) {
      // Any other line, even a blank one, closes the list, so items set apart by blank lines count
      // as separate lists.
      last = items;
      items = [];
    }
  }
  const choices = (items.length > 0 ? items : last).map(withoutMarkdown).filter(Boolean);
  return choices.length === 2 || choices.length === 3 ? choices : [];
}

const withoutMarkdown = (text: string): string =>
  text
    .replace(/\[([^\]]*)\]\([^)]*\)/g, '$1')
    .replace(/[*_~`]/g, '')
    .replace(/\s+/g, ' ')
    .trim();
