import { GuildError, isGuildsDisabledError } from '@/core/social/guilds/guildApi';
import { AlertText } from '@/ui/feedback/AlertText';
import { useFailureText } from '@/ui/feedback/useFailureText';
import { GuildAnswerLostError, isGuildRefusal } from '../useGuildMutation';

/** What went wrong, in words for the person. Other failures say nothing that would help them. */
function getGuildErrorText(error: unknown): string {
  if (isGuildsDisabledError(error)) return 'Clans are switched off for now. Memberships are kept.';
  if (error instanceof GuildError) return error.message;
  // What a server says when it breaks is not for people.
  return isGuildRefusal(error) ? error.message : 'Clans can’t be reached right now. Check your connection.';
}

/** Nothing without an error. */
export function GuildErrorMessage({ error }: { error: unknown }) {
  const text = getGuildErrorText(error);
  const unansweredText = useFailureText(text);
  if (!error) return null;
  // A lost answer is no failure.
  const isOpen = error instanceof GuildAnswerLostError;
  const isAnswered = isGuildRefusal(error) || error instanceof GuildError;
  return (
    <AlertText
      variant="caption"
      color={isOpen ? 'secondary' : 'error'}
      aria-live="polite"
      testID="guild.error"
    >
      {isAnswered ? text : unansweredText}
    </AlertText>
  );
}
