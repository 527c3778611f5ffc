import * as v from 'valibot';
import { orNull } from '@/core/schemas';
import { X_WEB_REDIRECT_URI } from '@/core/sdk/environment';
import type { LinkProvider } from './accountLinking';
import { useAccountLink } from './useAccountLink';

const MaybeText = orNull(v.string());

const XAccount = v.object({
  id: orNull(v.union([v.string(), v.number()])),
  /** The display name. */
  name: MaybeText,
  /** Without an "@". */
  username: MaybeText,
});

export type LinkedXAccount = v.InferOutput<typeof XAccount>;

const X: LinkProvider = {
  field: 'x',
  name: 'X',
  redirectUri: X_WEB_REDIRECT_URI,
  start: (sdk, request) => sdk.social.initXLink(request),
  finish: (sdk, answer) => sdk.social.completeXLink(answer),
};

/** The X account in a profile or an answer, if there is one. */
export function readXAccount(value: unknown): LinkedXAccount | null {
  const read = v.safeParse(XAccount, value);
  return read.success ? read.output : null;
}

/** Links an X account. `linkX` gives null when the person gave it up, and throws with a text to show. */
export function useXLink() {
  const { link, isLinking } = useAccountLink(X);
  return { linkX: async () => readXAccount(await link()), isLinking };
}
