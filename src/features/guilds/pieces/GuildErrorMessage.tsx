import { Text } from '@/ui/text/Text';
import { GuildError, isGuildsDisabledError } from '../guildApi';
import { GuildAnswerLostError, isRefusal } from '../useGuildMutation';

/** What went wrong, in words for the person. Other failures say nothing that would help them. */
function getGuildErrorText(error: unknown): string {
  if (isGuildsDisabledError(error)) return 'Clans are switched off for now. Memberships are kept.';
  if (error instanceof GuildError) return error.message;
  return isRefusal(error) ? error.message : 'Clans can’t be reached right now. Check your connection.';
}

/** Nothing without an error; `true` stands for a missing network. */
export function GuildErrorMessage({ error }: { error: unknown }) {
  if (!error) return null;
  // A lost answer is no failure.
  const isOpen = error instanceof GuildAnswerLostError;
  return (
    <Text
      variant="caption"
      color={isOpen ? 'secondary' : 'error'}
      accessibilityRole="alert"
      aria-live="polite"
      testID="guild.error"
    >
      {getGuildErrorText(error)}
    </Text>
  );
}
