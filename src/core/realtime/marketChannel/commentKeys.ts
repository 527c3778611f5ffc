export type CommentEntityType = 'Event' | 'Market';

/** Only the venue's own spelling counts; without a type an event is meant. */
export function normalizeCommentEntityType(type: unknown): CommentEntityType | undefined {
  if (typeof type !== 'string' || type === '') return 'Event';
  return type === 'Event' || type === 'Market' ? type : undefined;
}

/** One text for one thread of comments: "Event:12". */
export function toCommentKey(type: unknown, id: unknown): string | undefined {
  const entityType = normalizeCommentEntityType(type);
  const entityId = typeof id === 'string' || typeof id === 'number' ? String(id).trim() : '';
  return entityType && entityId ? `${entityType}:${entityId}` : undefined;
}

/** The ids behind the keys, by entity type. */
export function groupCommentKeys(keys: readonly string[]): Map<string, string[]> {
  const groups = new Map<string, string[]>();
  for (const key of keys) {
    const end = key.indexOf(':');
    const entityType = key.slice(0, end);
    groups.set(entityType, [...(groups.get(entityType) ?? []), key.slice(end + 1)]);
  }
  return groups;
}
