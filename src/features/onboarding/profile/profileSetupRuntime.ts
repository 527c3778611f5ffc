import type { UnknownRecord } from '@/core/records';
import type { LinkedXAccount } from '@/features/settings/links/useXLink';
import type { ProfileSetupUser } from '../launch/profileSetupMode';

/** All that the profile screen does outside itself, so that it can also be shown without touching an account. */
export interface ProfileSetupRuntime {
  user: ProfileSetupUser | null;
  /** True when the name is free. */
  checkUsername(name: string): Promise<boolean>;
  /** True when it was saved. */
  updateUsername(name: string): Promise<boolean>;
  /** Null when the person gave it up; otherwise a failure throws. */
  linkX(): Promise<LinkedXAccount | null>;
  isLinkingX: boolean;
  /** Applies the friend's code that was typed; false when that stays to be seen to. */
  applyReferral(): Promise<boolean>;
  markXPromptHandled(): Promise<void>;
  /** Leaves the screen. */
  finish(): void;
  track(event: string, properties: UnknownRecord): unknown;
}
