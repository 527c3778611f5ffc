import { usePathname } from 'expo-router';
import { useEffect, useRef } from 'react';
import { ANALYTICS_EVENTS, getTabForPath, normalizeRoutePath, track } from '@/core/analytics';
import { late } from '@/ui/late';
import { Hosts, type HostTable } from '../hosts/Hosts';

const HOSTS: HostTable = {
  foregroundEffects: late(() => import('./ForegroundEffects'), 'ForegroundEffects'),
  season: late(() => import('@/features/rewards/SeasonHost'), 'SeasonHost'),
};

const TAB_ROOT = /^\/(home|prediction|sports|up-or-down|feed)\/?$/;

/** App-wide work for whoever is there, signed in or not. It draws nothing. */
export function PublicAppRuntimeEffects({ enabled }: { enabled: boolean }) {
  const path = usePathname();
  const lastTab = useRef<string | null>(null);
  useEffect(() => {
    if (!enabled || !TAB_ROOT.test(path)) return;
    const tab = getTabForPath(path);
    if (tab === lastTab.current) return;
    lastTab.current = tab;
    void track(ANALYTICS_EVENTS.TAB_SELECTED, { tab, route: normalizeRoutePath(path) });
  }, [enabled, path]);
  return enabled ? <Hosts hosts={HOSTS} /> : null;
}
