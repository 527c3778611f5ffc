import type {
  AssistantContextItem,
  AssistantHistoryItem,
  AssistantTurn,
} from '@/core/predictions/assistant/assistantProtocol';
import { randomUUID } from '@/platform/crypto';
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
