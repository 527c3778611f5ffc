import { createContext, type ReactNode, useContext, useEffect, useState, useSyncExternalStore } from 'react';
import type { GuildBadgeSummary } from '@/core/social/records/postRecords';
import { late, useOptionalLate } from '@/ui/late';
import { type BadgeBoard, createBadgeBoard, getBadgeKey } from './badgeBoard';

const BadgeBoardContext = createContext<BadgeBoard | null>(null);

const badgeLookups = late(() => import('./BadgeLookups'), 'BadgeLookups');

/**
 * Keeps the clans beside people's names current, all together instead of row by row. It stands outside whoever is
 * signed in, and costs nothing until the first badge is on the screen.
 */
export function GuildBadgeProvider({ children }: { children: ReactNode }) {
  const [board] = useState(createBadgeBoard);
  return (
    <BadgeBoardContext value={board}>
      {children}
      <LateLookups board={board} />
    </BadgeBoardContext>
  );
}

function LateLookups({ board }: { board: BadgeBoard }) {
  const { keys } = useSyncExternalStore(board.subscribe, board.registered);
  const Lookups = useOptionalLate(badgeLookups, keys.length > 0);
  return Lookups ? <Lookups board={board} /> : null;
}

const nothing = () => undefined;
const subscribeToNothing = () => nothing;

/** The clan to show beside somebody's name: what was last looked up, else `guild`, which the row has brought. */
export function useCurrentGuildBadge(
  guild: GuildBadgeSummary | null | undefined,
  profileId?: string | null,
  userId?: string | null,
): GuildBadgeSummary | null | undefined {
  const board = useContext(BadgeBoardContext);
  const key = getBadgeKey(profileId, userId);
  const entry = useSyncExternalStore(board?.subscribe ?? subscribeToNothing, () =>
    key === undefined ? undefined : board?.entryOf(key),
  );
  const current = entry === undefined ? guild : entry;
  const hasBadge = Boolean(guild || current);
  useEffect(() => (key === undefined ? undefined : board?.register(key, hasBadge)), [board, key, hasBadge]);
  return current;
}
