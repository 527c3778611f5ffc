import { useEffect, useRef } from 'react';
import { trackSocialXpProgressViewed } from '@/core/analytics';
import type { SocialXpProgress } from './records/xpRecords';

export const countComplete = ({ milestones }: SocialXpProgress): number =>
  milestones.filter(({ complete }) => complete).length;

/** Tells what the person sees, and again only when that has changed. */
export function useProgressReport(progress: SocialXpProgress | undefined, hasFailed: boolean): void {
  const reported = useRef('');
  const state = progress ? 'loaded' : hasFailed ? 'error' : undefined;
  const completeCount = progress ? countComplete(progress) : 0;
  const pendingCounterSignals = progress?.pendingCounterSignals ?? 0;
  useEffect(() => {
    const report = `${state}:${completeCount}:${pendingCounterSignals}`;
    if (!state || report === reported.current) return;
    reported.current = report;
    void trackSocialXpProgressViewed({ state, completeCount, pendingCounterSignals });
  }, [state, completeCount, pendingCounterSignals]);
}
