import MarkdownIt, { type Token } from 'markdown-it';

/** A block or a piece of text, with what it encloses. */
export interface MarkdownNode {
  /** Its place among its neighbours, which is all that tells it apart. */
  id: string;
  /** "paragraph", "strong", "text" and so on, as the parser calls them. */
  name: string;
  text: string;
  /** Of a link, as it stands in the text: nobody has checked it. */
  href?: string;
  /** What a list begins to count with. */
  start: number;
  children: MarkdownNode[];
}

/** Raw HTML stays text, and images are none. */
const parser = new MarkdownIt('commonmark', { html: false }).enable('table').disable('image');

export const parseMarkdown = (text: string): MarkdownNode[] => nest(parser.parse(text, {}));

/** The parser gives the beginnings and ends of things one after the other. */
function nest(tokens: readonly Token[]): MarkdownNode[] {
  const root: MarkdownNode[] = [];
  const open = [root];
  for (const [place, token] of tokens.entries()) {
    if (token.nesting < 0) {
      open.pop();
      continue;
    }
    const attribute = (name: string) => token.attrs?.find(([key]) => key === name)?.[1]?.toString();
    const node: MarkdownNode = {
      id: `${place} ${token.type}`,
      name: token.type.replace(/_open$/, ''),
      text: token.content,
      href: attribute('href'),
      start: Number(attribute('start') ?? 1),
      children: nest(token.children ?? []),
    };
    open.at(-1)?.push(node);
    if (token.nesting > 0) open.push(node.children);
  }
  return root;
}

/** The words alone, for where there is room for a line. */
export const toPlainText = (text: string): string => wordsOf(parseMarkdown(text)).replace(/\s+/g, ' ').trim();

const wordsOf = (nodes: readonly MarkdownNode[]): string =>
  nodes
    .map(({ name, text, children }) => {
      const words = children.length > 0 ? wordsOf(children) : text;
      return ['paragraph', 'heading', 'th', 'td', 'softbreak', 'hardbreak'].includes(name)
        ? `${words} `
        : words;
    })
    .join('');
