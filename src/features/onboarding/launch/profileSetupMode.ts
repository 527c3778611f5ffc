import { isRecord } from '@/core/records';
import { deviceHome } from '@/core/stores/homes';

/** What a profile still lacks. */
export type ProfileSetupMode = 'social-and-username' | 'social' | 'username' | 'none';

export function getProfileSetupMode({
  hasHandledXPrompt,
  hasLinkedX,
  hasUsername,
}: {
  hasHandledXPrompt: boolean;
  hasLinkedX: boolean;
  hasUsername: boolean;
}): ProfileSetupMode {
  if (!hasLinkedX && !hasHandledXPrompt) return hasUsername ? 'social' : 'social-and-username';
  return hasUsername ? 'none' : 'username';
}

export const profileSetupModeIncludesSocial = (mode: ProfileSetupMode): boolean =>
  mode === 'social' || mode === 'social-and-username';

/** The fields of a profile that the mode follows from. */
export interface ProfileSetupUser {
  id?: number | string;
  userName?: string;
  x?: object | null;
}

export const hasLinkedX = ({ x }: ProfileSetupUser): boolean => isRecord(x) && Boolean(x.id);

/** Never fails. */
export async function resolveProfileSetupMode(
  user: ProfileSetupUser | null | undefined,
): Promise<ProfileSetupMode> {
  if (!user) return 'none';
  const isLinked = hasLinkedX(user);
  return getProfileSetupMode({
    hasLinkedX: isLinked,
    hasHandledXPrompt: isLinked || (await hasHandledXProfilePrompt(String(user.id ?? ''))),
    hasUsername: Boolean(user.userName?.trim()),
  });
}

// Whoever said no to linking X is not asked again on this device, also after signing out.
const PROMPT_KEY = '@nuvra/profile-setup/x-prompt-handled:v1';
const HANDLED = '1';
const handled = new Set<string>();

/** Whether somebody has linked X or said no to it. Never fails. */
export async function hasHandledXProfilePrompt(userId: string): Promise<boolean> {
  if (!userId.trim()) return false;
  if (handled.has(userId)) return true;
  const stored = await deviceHome.async.getItem(`${PROMPT_KEY}:${userId}`).catch(() => null);
  if (stored === HANDLED) handled.add(userId);
  // They may have answered while the store was being read.
  return handled.has(userId);
}

/** Never fails: what can't be stored holds until the app ends. */
export async function markXProfilePromptHandled(userId: string): Promise<void> {
  if (!userId.trim()) return;
  handled.add(userId);
  await deviceHome.async.setItem(`${PROMPT_KEY}:${userId}`, HANDLED).catch(() => undefined);
}
