import type {
  AssistantContextItem,
  AssistantHistoryItem,
  AssistantSessionLimits,
  AssistantTurn,
} from '@/core/predictions/assistant/assistantProtocol';
import { randomUUID } from '@/platform/crypto';
import { t } from '@/ui/language';
import { contextsForAssistantReferentialFollowUp } from '../followUps/followUps';
import type { AssistantMessage } from './conversationState';

const MAX_CONTEXTS = 8;
const MAX_HISTORY = 20;

interface AskedQuestion {
  /** What leaves for the assistant. */
  turn: AssistantTurn & { context: AssistantContextItem[] };
  question: AssistantMessage;
  /** Still empty. */
  answer: AssistantMessage;
}

interface QuestionInput {
  /** Trimmed. */
  prompt: string;
  /** Stands on screen in place of the prompt. */
  shownText?: string;
  /** Without any, a question that points back is about what the last answer showed. */
  context: readonly AssistantContextItem[];
  /** The conversation so far. */
  earlier: readonly AssistantMessage[];
  checkpoint: unknown;
}

export function askQuestion({
  prompt,
  shownText,
  context,
  earlier,
  checkpoint,
}: QuestionInput): AskedQuestion {
  const text = shownText?.trim() || prompt;
  const given = context.length > 0 ? context : contextsForAssistantReferentialFollowUp(prompt, earlier);
  const turnContext = given.slice(0, MAX_CONTEXTS);
  const history = earlier.filter(({ status }) => status === 'complete').slice(-MAX_HISTORY);
  return {
    turn: {
      clientTurnId: randomUUID(),
      text: prompt,
      context: turnContext,
      history: history.map(toHistoryItem),
      checkpoint,
    },
    question: {
      ...newMessage('user', 'complete'),
      text,
      private: turnContext.some((item) => 'private' in item && item.private),
      ...(text !== prompt && { requestText: prompt }),
      ...(turnContext.length > 0 && { turnContext }),
    },
    answer: newMessage('assistant', 'sending'),
  };
}

/** What goes along with a question, as far as the session takes it. The newest messages say the most. */
export function fitToLimits(turn: AssistantTurn, limits: AssistantSessionLimits): AssistantTurn {
  const { context = [], history = [] } = turn;
  return {
    ...turn,
    context: context.slice(0, limits.maxContextItems),
    history: history.slice(Math.max(0, history.length - limits.maxHistoryMessages)),
  };
}

export const describeTooLong = ({ maxPromptCharacters }: AssistantSessionLimits): string =>
  t('assistant.question.tooLong', 'Your question is too long. It can have {{most}} characters.', {
    most: maxPromptCharacters,
  });

const toHistoryItem = ({ role, text, requestText, private: isPrivate }: AssistantMessage) =>
  ({ role, text: requestText ?? text, private: isPrivate }) satisfies AssistantHistoryItem;

const newMessage = (
  role: AssistantMessage['role'],
  status: AssistantMessage['status'],
): AssistantMessage => ({
  id: randomUUID(),
  role,
  text: '',
  createdAt: new Date().toISOString(),
  status,
  private: false,
  artifacts: [],
  citations: [],
});
