import { type Href, router } from 'expo-router';
import type { SocialThesisType } from '@/core/social/records/postRecords';
import { createPersonStore } from '@/core/stores/createStore';

/** A trade as the app knows it before the backend does. */
export interface OptimisticThesis {
  market: { conditionId: string; title: string; imageUrl?: string };
  thesis: { type: SocialThesisType; label: string; outcomeLabel: string; entryPrice: number };
}

export interface ExecutedTradeSource {
  kind: 'executed_trade';
  orderId?: string;
  orderHash?: string;
  optimistic?: OptimisticThesis;
}

/** It has a condition id or a slug. */
export interface MarketSource {
  kind: 'market';
  conditionId?: string;
  slug?: string;
  accountId?: string;
}

export type ThesisSource = ExecutedTradeSource | MarketSource;

/** What a composer was opened for. Its address carries only the id, so that no link can fill one in. */
export interface SocialThesisComposerSession {
  id: string;
  source: ThesisSource;
  createdAt: number;
  expiresAt: number;
}

export const SOCIAL_THESIS_SESSION_TTL_MS = 900_000;

interface ThesisSessions {
  sessions: ReadonlyMap<string, SocialThesisComposerSession>;
  setSession(session: SocialThesisComposerSession): void;
  clearSession(id: string): void;
  clearAll(): void;
}

/** In memory only, and empty after every sign-out. */
export const useSocialThesisComposerStore = createPersonStore<ThesisSessions>((set, get) => ({
  sessions: new Map(),
  setSession: (session) => set(({ sessions }) => ({ sessions: new Map(sessions).set(session.id, session) })),
  clearSession(id) {
    const sessions = new Map(get().sessions);
    if (sessions.delete(id)) set({ sessions });
  },
  clearAll: () => set({ sessions: new Map() }),
}));

export function createSocialThesisComposerSession(source: ThesisSource, createdAt = Date.now()): string {
  const id = `thesis-${createdAt.toString(36)}-${Math.random().toString(36).slice(2, 10)}`;
  const expiresAt = createdAt + SOCIAL_THESIS_SESSION_TTL_MS;
  useSocialThesisComposerStore.getState().setSession({ id, source, createdAt, expiresAt });
  return id;
}

/** The session, unless it has expired: then it is removed. */
export function getSocialThesisComposerSession(
  id: string | undefined,
  now = Date.now(),
): SocialThesisComposerSession | undefined {
  const session = id ? useSocialThesisComposerStore.getState().sessions.get(id) : undefined;
  // biome-ignore lint/plugin/phoneClock: the phone has set this time
  if (!session || session.expiresAt > now) return session;
  clearSocialThesisComposerSession(session.id);
  return undefined;
}

/** The session as it is stored, even when it has expired. */
export const useSocialThesisComposerSession = (id: string | undefined) =>
  useSocialThesisComposerStore(({ sessions }) => (id ? sessions.get(id) : undefined));

export function clearSocialThesisComposerSession(id: string | undefined): void {
  if (id) useSocialThesisComposerStore.getState().clearSession(id);
}

export const clearAllSocialThesisComposerSessions = (): void =>
  useSocialThesisComposerStore.getState().clearAll();

/** Lets the person write about a trade that they have just made. */
export const openExecutionThesisComposer = (trade: Omit<ExecutedTradeSource, 'kind'>): string =>
  openComposer({ kind: 'executed_trade', ...trade });

/** Lets the person write about a market. */
export const openMarketThesisComposer = (market: Omit<MarketSource, 'kind'>): string =>
  openComposer({ kind: 'market', ...market });

// Without the navigation guard: a buy's modal has just closed when its composer opens.
function openComposer(source: ThesisSource): string {
  const id = createSocialThesisComposerSession(source);
  router.push(`/social/thesis/${id}` as Href);
  return id;
}
