import { createContext, type ReactNode, useContext, useState } from 'react';
import type { MoonPaySession } from '@/core/sdk/funding/rampRecords';
import { createMoonPayClient, type MoonPayClient } from './moonPayClient';

interface MoonPayKitContextValue {
  client: MoonPayClient;
  /** The address of one of the provider's frames for this checkout. */
  frameUrl(page: string, settings?: Record<string, string | undefined>): string;
  frameBaseUrl: string;
}

const MoonPayKitContext = createContext<MoonPayKitContextValue | null>(null);

interface MoonPayKitProps {
  session: MoonPaySession;
  appearance: 'dark' | 'light';
  children: ReactNode;
}

/**
 * Holds one checkout with the provider, for the calls and frames below it. It takes the session that it is first given:
 * key it by the session's token.
 */
export function MoonPayKit({ session, appearance, children }: MoonPayKitProps) {
  const [kit] = useState(() => createKit(session, appearance));
  return <MoonPayKitContext value={kit}>{children}</MoonPayKitContext>;
}

export function useMoonPayKit(): MoonPayKitContextValue {
  const kit = useContext(MoonPayKitContext);
  if (!kit) throw new Error('useMoonPayKit must be used within MoonPayKit');
  return kit;
}

function createKit(session: MoonPaySession, appearance: string): MoonPayKitContextValue {
  const client = createMoonPayClient(session);
  return {
    client,
    frameBaseUrl: session.frameBaseUrl,
    frameUrl(page, settings = {}) {
      const given = new URLSearchParams({ token: client.currentToken(), appearance });
      for (const [name, value] of Object.entries(settings)) if (value !== undefined) given.set(name, value);
      // What follows the "#" is read by the page alone: no server and no log sees it.
      return `${session.frameBaseUrl}/${page}#${given}`;
    },
  };
}
