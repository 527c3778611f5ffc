import { type ComponentType, useEffect, useEffectEvent, useState } from 'react';
import { ErrorBoundary } from '@/frame/ErrorBoundary';
import { whenIdle } from '@/platform/idle';
import { type Late, useLate } from '@/ui/late';
import { useSplashStore } from '../start/splashStore';

/** Hosts by the name that their failures are reported under. */
export type HostTable = Readonly<Record<string, Late<ComponentType>>>;

/** Loads and mounts hosts once the first screen stands. */
export function Hosts({ hosts }: { hosts: HostTable }) {
  const isPainted = useSplashStore((state) => state.isFirstScreenPainted);
  const [isDue, setDue] = useState(false);
  useEffect(() => (isPainted ? whenIdle(() => setDue(true)) : undefined), [isPainted]);
  if (!isDue) return null;
  return Object.entries(hosts).map(([name, host]) => <GuardedHost key={name} name={name} host={host} />);
}

const FIRST_RETRY_MS = 2000;
const LONGEST_RETRY_MS = 60_000;

/** Nobody sees a host fail, and money may depend on it, so it tries again by itself, less and less often. */
function GuardedHost({ name, host }: { name: string; host: Late<ComponentType> }) {
  const [delay, setDelay] = useState(FIRST_RETRY_MS);
  const waitAndRetry = (retry: () => void) => (
    <Timer
      delay={delay}
      onEnd={() => {
        setDelay(Math.min(delay * 2, LONGEST_RETRY_MS));
        retry();
      }}
    />
  );
  return (
    <ErrorBoundary location={`host.${name}`} fallback={waitAndRetry}>
      <LateHost host={host} />
    </ErrorBoundary>
  );
}

function LateHost({ host }: { host: Late<ComponentType> }) {
  const Host = useLate(host);
  return Host ? <Host /> : null;
}

function Timer({ delay, onEnd }: { delay: number; onEnd: () => void }) {
  const end = useEffectEvent(onEnd);
  useEffect(() => {
    const timer = setTimeout(() => end(), delay);
    return () => clearTimeout(timer);
  }, [delay]);
  return null;
}
