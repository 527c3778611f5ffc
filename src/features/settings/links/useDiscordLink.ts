import * as v from 'valibot';
import { orNull } from '@/core/schemas';
import { DISCORD_WEB_REDIRECT_URI } from '@/core/sdk/environment';
import type { LinkProvider } from './accountLinking';
import { useAccountLink } from './useAccountLink';

const MaybeText = orNull(v.string());

const DiscordAccount = v.object({
  /** The display name. */
  globalName: MaybeText,
  username: MaybeText,
});

type LinkedDiscordAccount = v.InferOutput<typeof DiscordAccount>;

const DISCORD: LinkProvider = {
  field: 'discord',
  name: 'Discord',
  redirectUri: DISCORD_WEB_REDIRECT_URI,
  start: (sdk, request) => sdk.social.initDiscordLink(request),
  finish: (sdk, answer) => sdk.social.completeDiscordLink(answer),
};

/** The Discord account in a profile or an answer, if there is one. */
export function readDiscordAccount(value: unknown): LinkedDiscordAccount | null {
  const read = v.safeParse(DiscordAccount, value);
  return read.success ? read.output : null;
}

/** Links a Discord account. `linkDiscord` gives null when the person gave it up, and throws with a text to show. */
export function useDiscordLink() {
  const { link, isLinking } = useAccountLink(DISCORD);
  return { linkDiscord: async () => readDiscordAccount(await link()), isLinking };
}
