/** One entry of a picker's list. */
export type TokenListItem<Token, SectionId extends string = string> =
  { kind: 'section'; id: SectionId; title: string } | { kind: 'token'; token: Token };

export function toTokenItems<Token>(tokens: readonly Token[]): TokenListItem<Token, never>[] {
  return tokens.map((token) => ({ kind: 'token', token }));
}

/** A header with its rows; nothing when there are none. */
export function toSection<Token, SectionId extends string>(
  id: SectionId,
  title: string,
  tokens: readonly Token[],
): TokenListItem<Token, SectionId>[] {
  return tokens.length > 0 ? [{ kind: 'section', id, title }, ...toTokenItems(tokens)] : [];
}
