import { useQueryClient } from '@tanstack/react-query';
import { router } from 'expo-router';
import { guildApi } from '@/core/social/guilds/guildApi';
import { clearGuildAccess } from '@/features/chat/guildAccess';
import { GUILDS_ROUTE } from '@/frame/routes/guildRoutes';
import { confirmRemoval, type Question } from '@/platform/alerts';
import type { useGuildMutation } from '../useGuildMutation';
import { useGuildIdentity } from '../useGuilds';
import { useIsShown } from './useIsShown';

type Run = ReturnType<typeof useGuildMutation>['run'];

/** Ends the viewer's membership after asking them: the owner archives the clan, others leave it. */
export function useEndMembership(run: Run) {
  const queryClient = useQueryClient();
  const { userId } = useGuildIdentity();
  const isShown = useIsShown();
  return async (guildId: string, way: 'archive' | 'leave', question: Question): Promise<void> => {
    if (!(await confirmRemoval(question))) return;
    const isOut = async (token: string) => (await guildApi.me(token)).guild?.id !== guildId;
    try {
      await run((token) => guildApi[way](token, guildId), isOut);
    } catch {
      // The screen shows the mutation's error.
      return;
    }
    if (userId !== null) await clearGuildAccess(queryClient, userId, guildId);
    if (isShown()) router.dismissTo(GUILDS_ROUTE);
  };
}
