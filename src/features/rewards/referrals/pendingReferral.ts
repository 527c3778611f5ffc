import type { AffiliateService } from '@/core/sdk/rewards/AffiliateService';
import { deviceHome } from '@/core/stores/homes';
import { createListeners } from '@/platform/listeners';
import { isTerminalReferralAttributionError } from './attributionErrors';

/** The code of the last invite link. It waits on the device for whoever signs in next. */
export const PENDING_REFERRAL_KEY = 'pending_referral_code';

const changes = createListeners();

/** The code as a link or a person gives it; an address may name it twice. */
export function normalizeReferralCode(value: unknown): string {
  const code: unknown = Array.isArray(value) ? value[0] : value;
  return typeof code === 'string' ? code.trim() : '';
}

/** Answers the code that was saved. Without one, an earlier code stays. */
export function savePendingReferralCode(value: unknown): string {
  const code = normalizeReferralCode(value);
  if (!code) return '';
  deviceHome.fast.setItem(PENDING_REFERRAL_KEY, code);
  changes.emit();
  return code;
}

export const getPendingReferralCode = (): string =>
  normalizeReferralCode(deviceHome.fast.getItem(PENDING_REFERRAL_KEY));

export function clearPendingReferralCode(): void {
  deviceHome.fast.removeItem(PENDING_REFERRAL_KEY);
  changes.emit();
}

/** Told after every save and every clear. Returns what unsubscribes. */
export const subscribePendingReferralCode = (listener: () => void): (() => void) =>
  changes.subscribe(listener);

/** "terminal": refused for good. "retry": nobody knows yet, and the code stays. */
export interface PendingReferralAttributionResult {
  status: 'success' | 'retry' | 'terminal';
  error?: unknown;
}

/** Sends the saved code for whoever is signed in. It never fails. */
export async function applyPendingReferralAttribution(
  affiliate: Pick<AffiliateService, 'attributeReferral' | 'checkAttribution'>,
  code: string,
): Promise<PendingReferralAttributionResult> {
  // A newer link may have come meanwhile.
  const clear = () => {
    if (getPendingReferralCode() === code) clearPendingReferralCode();
  };
  try {
    const { success } = await affiliate.attributeReferral(code);
    // Some answers only say by their status that it is done.
    const isApplied = success ?? (await affiliate.checkAttribution().catch(() => undefined))?.isReferred;
    if (!isApplied) return { status: 'retry' };
  } catch (error) {
    if (!isTerminalReferralAttributionError(error)) return { status: 'retry', error };
    clear();
    return { status: 'terminal', error };
  }
  clear();
  return { status: 'success' };
}
