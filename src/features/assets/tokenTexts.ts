/** The form in which a search and the texts it looks through are compared. On a Turkish phone, too, "LINK" is "link". */
export const toSearchText = (text: string | null | undefined): string => text?.trim().toLowerCase() ?? '';

/** Whether one of a token's texts contains the query, which is a search text already. */
export function matchesSearch(query: string, texts: readonly (string | null | undefined)[]): boolean {
  return texts.some((text) => toSearchText(text).includes(query));
}

/** A text as part of a test id: "USDC.e" is "usdc-e". */
export function toSlug(text: string | null | undefined): string {
  const slug = text
    ?.toLowerCase()
    .replace(/[^a-z0-9]+/g, '-')
    .replace(/^-|-$/g, '');
  return slug || 'unknown';
}
