import { toasts } from '@/core/toasts';
import { t } from '@/ui/language';
import type { ChatMessage } from '../chatRecords';
import type { StanceReaction, StanceSnapshot } from '../stance';
import type { ChangeStance } from '../useStance';

export type ReactToMessage = (
  messageId: string,
  reaction: StanceReaction,
  operation: 'add' | 'remove',
) => Promise<ChatMessage | null>;

/** What a chat message and its preview have in common. */
type Reactable = Pick<ChatMessage, 'id' | 'reactions' | 'viewerReaction'>;

export const stanceOf = ({ reactions, viewerReaction }: Reactable): StanceSnapshot => ({
  counts: { helpful: reactions.helpful ?? 0, challenge: reactions.challenge ?? 0 },
  viewerReaction: viewerReaction ?? null,
});

/** Sends a change of stance. A new one takes the other back by itself. */
export const changeStanceOn =
  (message: Reactable, react: ReactToMessage): ChangeStance =>
  async (next, previous) => {
    const reaction = next ?? previous;
    if (!reaction) return stanceOf(message);
    const updated = await react(message.id, reaction, next ? 'add' : 'remove');
    if (!updated) throw new Error('reaction failed');
    return stanceOf(updated);
  };

/** The buttons show the old state again; this says why. */
export const tellReactionFailed = (): void =>
  toasts.error(t('social.reactions.failed', 'We couldn’t confirm your reaction. Try again.'));
