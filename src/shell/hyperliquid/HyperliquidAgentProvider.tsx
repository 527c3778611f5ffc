import type { ReactNode } from 'react';
import { useSession } from '@/core/session';
import { late } from '@/ui/late';
import { Hosts, type HostTable } from '../hosts/Hosts';

const HOSTS: HostTable = {
  hyperliquidAgent: late(() => import('./HyperliquidAgentHost'), 'HyperliquidAgentHost'),
};

/**
 * Keeps the signed-in person's agent unlocked and at hand. Its working part loads after the first screen, and never
 * for a guest. What a sign-out drops is registered by the files that hold it.
 */
export function HyperliquidAgentProvider({ children }: { children: ReactNode }) {
  const { subject } = useSession();
  return (
    <>
      {children}
      {subject !== null && <Hosts key={subject} hosts={HOSTS} />}
    </>
  );
}
