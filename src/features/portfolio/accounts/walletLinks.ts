import * as v from 'valibot';
import { segment } from '@/core/backendPaths';
import { isRecord, readText } from '@/core/records';
import { AnyText, FilledText, knownItems } from '@/core/schemas';
import { env } from '@/core/sdk/environment';
import { noteSender, sendToBackend, sessionTokens } from '@/core/sdk/sendToBackend';
import { t } from '@/ui/language';

const WalletLinkRecord = v.looseObject({
  accountId: FilledText,
  address: FilledText,
  label: AnyText,
  /** There when the wallet has brought an earlier profile of the person with it. */
  legacyUserId: v.optional(v.unknown()),
});
/** A wallet from elsewhere that the person has proved to be theirs. */
export type WalletLink = v.InferOutput<typeof WalletLinkRecord>;

const WalletLinkChallengeRecord = v.looseObject({
  challengeId: FilledText,
  /** The exact text that the wallet signs. */
  message: FilledText,
  /** Whom and which wallet the challenge is for. */
  userId: v.pipe(v.union([v.string(), v.number()]), v.transform(String)),
  address: FilledText,
});
export type WalletLinkChallenge = v.InferOutput<typeof WalletLinkChallengeRecord>;

export interface WalletLinkProof {
  signature: string;
  solanaSignature?: string;
}

/** The backend has answered with an error. Its message is written for people. */
export class WalletLinkError extends Error {
  override name = 'WalletLinkError';
  readonly status: number;

  constructor(message: string, status: number) {
    super(message);
    this.status = status;
  }
}

const TIME_LIMIT_MS = 20_000;

/** The client of imported wallets. `getAccessToken` yields nothing when nobody is signed in. */
export function createLinkedWalletApi(getAccessToken: () => Promise<string | null | undefined>) {
  async function send<Answer>(
    reader: v.GenericSchema<unknown, Answer>,
    path = '',
    method = 'GET',
    body?: object,
  ): Promise<Answer> {
    const sender = await noteSender({ ...sessionTokens, getAccessToken });
    if (!sender.token)
      throw new WalletLinkError(
        t('connectedAccounts.failure.noSession', 'Sign in with MPC to manage your wallets.'),
        401,
      );
    const request = {
      method,
      headers: { 'Content-Type': 'application/json' },
      body: body && JSON.stringify(body),
      timeoutMs: TIME_LIMIT_MS,
      sender,
    };
    return await sendToBackend(
      `${env.API_URL.replace(/\/+$/, '')}/wallet-links${path}`,
      request,
      async (response) => {
        const answer: unknown = await response.json();
        // Some refusals come as a success that says otherwise.
        const isRefused = isRecord(answer) && answer.success === false;
        if (!response.ok || isRefused) {
          const message =
            (isRecord(answer) && readText(answer.error)) ||
            t('connectedAccounts.failure.unavailable', 'Wallet linking is temporarily unavailable.');
          throw new WalletLinkError(message, response.ok ? 400 : response.status);
        }
        return v.parse(reader, answer);
      },
    );
  }

  return {
    list: async (): Promise<WalletLink[]> =>
      (await send(v.object({ wallets: knownItems(WalletLinkRecord) }))).wallets,
    challenge: (address: string, solanaAddress?: string): Promise<WalletLinkChallenge> =>
      send(WalletLinkChallengeRecord, '/challenge', 'POST', { address, solanaAddress }),
    link: async (challengeId: string, proof: WalletLinkProof, label?: string): Promise<WalletLink> =>
      (await send(v.object({ wallet: WalletLinkRecord }), '', 'POST', { challengeId, ...proof, label }))
        .wallet,
    unlink: (accountId: string): Promise<unknown> => send(v.unknown(), `/${segment(accountId)}`, 'DELETE'),
  };
}
