import * as v from 'valibot';
import { maybe, orNull, plainObject } from '@/core/schemas';
import { SocialProfile } from './postRecords';

const Switch = maybe(v.boolean());

/** The signed-in person's own social account. */
export const SocialMe = v.looseObject({
  /** As others see them. */
  profile: orNull(SocialProfile),
  settings: maybe(
    v.looseObject({
      notificationPreferences: v.fallback(plainObject({ followingTrades: Switch, newFollowers: Switch }), {}),
    }),
  ),
});
export type SocialMe = v.InferOutput<typeof SocialMe>;

/** A switch of the social notifications. */
export type SocialNotificationKey = 'followingTrades' | 'newFollowers';

export interface SocialSettingsPatch {
  notificationPreferences?: Partial<Record<SocialNotificationKey, boolean>>;
  /** Prompts that the person has seen. */
  notificationPromptAcknowledgements?: Partial<Record<'followingTrades', boolean>>;
}
