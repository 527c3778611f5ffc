import { View } from 'react-native';
import { useAssistantStreamText } from '../conversation/streamText';
import { AnswerMarkdown } from './AnswerMarkdown';
import { closeHalfMarks } from './closeHalfMarks';
import { sanitizeAssistantMarkdown } from './sanitizeMarkdown';

interface AssistantResponseTextProps {
  messageId: string;
  /** Shown when the message is not streaming. */
  fallbackText: string;
  /** It is still coming in, or was cut off. */
  isPartial: boolean;
  onOpenVerifiedLink: (url: string) => void;
}

/** The text of an answer. While it streams, nothing else is drawn anew. */
export function AssistantResponseText({
  messageId,
  fallbackText,
  isPartial,
  onOpenVerifiedLink,
}: AssistantResponseTextProps) {
  const text = useAssistantStreamText(messageId, fallbackText);
  if (!text) return null;
  const safe = sanitizeAssistantMarkdown(text);
  return (
    <View testID="ask-nuvra.answer">
      <AnswerMarkdown text={isPartial ? closeHalfMarks(safe) : safe} onLinkPress={onOpenVerifiedLink} />
    </View>
  );
}
