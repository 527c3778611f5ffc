import { onlineManager, type QueryClient, useMutation, useQueryClient } from '@tanstack/react-query';
import { useRef } from 'react';
import { getCurrentUserId } from '@/core/auth/profileUpdate';
import { OwnerChangedError } from '@/core/session/owner';
import { GuildError, isGuildsDisabledError, signInToUseClan } from '@/core/social/guilds/guildApi';
import { getSocialAccessToken, isSocialAnswerLost, SocialRequestError } from '@/core/social/socialClient';
import { type GuildIdentity, useGuildIdentity } from './useGuilds';

/** No answer came to a change. It may have been made all the same. */
export class GuildAnswerLostError extends GuildError {
  override name = 'GuildAnswerLostError';
  constructor() {
    super('No answer came. Check how things stand now before you try again.');
  }
}

/** Only the backend's own refusal says that nothing was changed. While clans are off, it has a status in the 500s. */
export const isGuildRefusal = (error: unknown): error is SocialRequestError =>
  error instanceof SocialRequestError && (!isSocialAnswerLost(error) || isGuildsDisabledError(error));

type Operation<Result> = (token: string) => Promise<Result>;

interface Run {
  identity: GuildIdentity;
  operation: Operation<unknown>;
  /** Finds out whether the change was made when its answer was lost. */
  isDone?: Operation<boolean>;
}

async function runOperation({ identity, operation, isDone }: Run): Promise<unknown> {
  const assertSamePerson = () => {
    if (getCurrentUserId() !== identity.userId) throw new OwnerChangedError();
  };
  if (!identity.ready) throw signInToUseClan();
  const isOffline = !onlineManager.isOnline();
  try {
    const token = await getSocialAccessToken();
    if (!token) throw signInToUseClan();
    assertSamePerson();
    const result = await operation(token).catch(async (error: unknown) => {
      if (isGuildRefusal(error)) throw error;
      if (isOffline) throw new GuildError('You’re offline. Nothing was changed.');
      assertSamePerson();
      if (!(await isDone?.(token).catch(() => false))) throw new GuildAnswerLostError();
    });
    assertSamePerson();
    return result;
  } catch (error) {
    throw error instanceof OwnerChangedError
      ? new GuildError('Your account changed. Open your clan again.')
      : error;
  }
}

function refresh(queryClient: QueryClient): void {
  void queryClient.invalidateQueries({ queryKey: ['guilds'] });
  void queryClient.invalidateQueries({ queryKey: ['social'] });
  void queryClient.invalidateQueries({ queryKey: ['guildBadges'] });
}

/**
 * Makes one change to clans at a time, for the person who asked for it. It is tried once, unless `isRepeatable` says
 * that the backend knows a second try by its key.
 */
export function useGuildMutation({ isRepeatable = false }: { isRepeatable?: boolean } = {}) {
  const queryClient = useQueryClient();
  const identity = useGuildIdentity();
  const mutation = useMutation({
    ...(isRepeatable && {
      retry: (retriesMade: number, error: Error) => retriesMade < 1 && error instanceof GuildAnswerLostError,
    }),
    mutationFn: runOperation,
    onSuccess: () => refresh(queryClient),
    // The screen shows the failure; it needs no report.
    onError(error, { identity: { userId } }) {
      if (error instanceof GuildAnswerLostError) refresh(queryClient);
      else void queryClient.invalidateQueries({ queryKey: ['guilds', userId, 'me'] });
    },
  });
  // The mutation tells that it runs only after the second tap of two.
  const isRunning = useRef(false);
  return {
    ...mutation,
    /** Nothing comes back when the answer was lost but `isDone` found the change made. */
    async run<Result>(
      operation: Operation<Result>,
      isDone?: Operation<boolean>,
    ): Promise<Result | undefined> {
      if (isRunning.current) throw new GuildError('Your last change is still on its way.');
      isRunning.current = true;
      try {
        return (await mutation.mutateAsync({ identity, operation, isDone })) as Result | undefined;
      } finally {
        isRunning.current = false;
      }
    },
  };
}
