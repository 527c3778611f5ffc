import { useNuvraSDK } from '../NuvraSDKProvider';
import type { XPAction } from './XPCalculator';

/** The XP that an action of this size earns; 0 while nobody can tell. */
export function useXpQuote(action: XPAction, amountUsd: number): number {
  const rules = useNuvraSDK().sdk?.xp;
  return rules && Number.isFinite(amountUsd) ? rules.quote(action, amountUsd).xp : 0;
}
