/**
 * An answer's text without images, also while it is still incomplete: an image in it could tell its host who
 * reads what.
 */
export function sanitizeAssistantMarkdown(text: string): string {
  const withoutMarkdownImages = replaceImages(text, MARKDOWN_IMAGE);
  const withoutImages = replaceImages(withoutMarkdownImages, HTML_IMAGE);
  // Whatever still looks like the beginning of an image is escaped, unless it is already.
  return withoutImages.replace(/(\\*)!\[/g, (start, backslashes: string) =>
    backslashes.length % 2 === 0 ? `${backslashes}\\![` : start,
  );
}

interface ImageForm {
  start: RegExp;
  /** One item of what may stand between start and end. No two items can begin alike. */
  item: RegExp;
  end: string;
}

const MARKDOWN_IMAGE: ImageForm = {
  start: /!\[([^\]\r\n]*)\]\(/g,
  item: /\\.|[^()\\\r\n]+|\([^()\r\n]*\)/y,
  end: ')',
};
const HTML_IMAGE: ImageForm = {
  start: /<\s*img\b/gi,
  item: /[^>"']+|"[^"]*"|'[^']*'/y,
  end: '>',
};

/** Item by item, because one pattern for it all can take forever, or the whole stack, on a long address. */
function replaceImages(text: string, { start, item, end }: ImageForm): string {
  let result = '';
  let copiedTo = 0;
  for (let match = start.exec(text); match; match = start.exec(text)) {
    let position = start.lastIndex;
    for (item.lastIndex = position; item.test(text); ) position = item.lastIndex;
    if (text[position] !== end) continue;
    const description = match[1]?.trim();
    result += text.slice(copiedTo, match.index);
    result += description ? `[Image omitted: ${description}]` : '[Image omitted]';
    copiedTo = position + end.length;
    start.lastIndex = copiedTo;
  }
  return result + text.slice(copiedTo);
}
