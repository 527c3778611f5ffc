import { createStore } from 'zustand/vanilla';
import { ANALYTICS_EVENTS } from '@/core/analytics/events';
import { track } from '@/core/analytics/track';
import type {
  AssistantConnectionStatus,
  AssistantContextItem,
  AssistantServerEvent,
  AssistantTurn,
} from '@/core/predictions/assistant/assistantProtocol';
import { AnswerTurns } from './answerTurns';
import { AssistantConnection, describeConnectionFailure } from './assistantConnection';
import { type AssistantOwner, noteAssistantOwner, StaleAssistantOwnerError } from './assistantOwner';
import {
  type AskNuvraAction,
  type AskNuvraState,
  type AssistantConversation,
  createInitialState,
  reduceAskNuvraState,
} from './conversationState';
import { askQuestion, describeTooLong, fitToLimits } from './question';
import { StreamBuffer } from './streamBuffer';
import { createAssistantStreamTextStore } from './streamText';

const TITLE_LENGTH = 64;

const now = () => new Date().toISOString();

/**
 * The conversation on screen, and the connection that it is held over. It belongs to the person it was opened for, and
 * does nothing for anybody else.
 */
export class LiveConversation {
  readonly view = createStore(createInitialState);
  readonly streamTextStore = createAssistantStreamTextStore();
  /** Called whenever an answer has ended, in whatever way. */
  onAnswerEnd: () => void = () => undefined;

  readonly #buffer = new StreamBuffer(this.streamTextStore);
  readonly #turns = new AnswerTurns();
  readonly #connection = new AssistantConnection({
    onEvent: (event) => this.#handleEvent(event),
    onStatus: (status) => this.#handleStatus(status),
  });
  #owner: AssistantOwner | null = null;
  /** The assistant is still busy with an answer that nobody waits for, and would refuse the next question. */
  #isTurnLeft = false;
  /** The error on screen tells of the connection. */
  #hasLostConnection = false;

  get state(): AskNuvraState {
    return this.view.getState();
  }

  /** Null once somebody else, or nobody, is signed in. */
  get owner(): AssistantOwner | null {
    return this.#owner?.isCurrent() ? this.#owner : null;
  }

  apply(action: AskNuvraAction): void {
    this.view.setState((state) => reduceAskNuvraState(state, action), true);
  }

  open(userId: string): void {
    if (this.#owner && this.#owner.userId !== userId) this.reset();
    this.#owner = noteAssistantOwner(userId);
    this.#reconnect();
  }

  /** The screen is left. What was said stays for whoever comes back. */
  close(): void {
    this.cancel();
    this.#connection.drop();
  }

  /** Forgets the person and all that they said. */
  reset(): void {
    this.#owner = null;
    this.#replace(createInitialState());
  }

  /** Puts another conversation on screen; without one, a new one. */
  show(conversation?: AssistantConversation): void {
    this.cancel();
    const blank = createInitialState();
    this.#replace(conversation ? { ...blank, conversation } : blank);
    this.#reconnect();
  }

  /** False when the question was not taken. */
  send(text: string, context: readonly AssistantContextItem[], shownText?: string): boolean {
    const { owner } = this;
    const { conversation, activeAssistantMessageId, checkpoint } = this.state;
    const prompt = text.trim();
    if (!owner || !prompt || activeAssistantMessageId) return false;

    const earlier = conversation.messages;
    const { question, answer, turn } = askQuestion({ prompt, shownText, context, earlier, checkpoint });
    this.streamTextStore.setText(answer.id, '');
    this.apply({
      type: 'appendMessages',
      messages: [question, answer],
      assistantMessageId: answer.id,
      title: earlier.length === 0 ? question.text.slice(0, TITLE_LENGTH) : conversation.title,
    });
    void track(ANALYTICS_EVENTS.ASK_NUVRA_PROMPT_SENT, {
      feature: 'ask_nuvra',
      has_context: turn.context.length > 0,
    });

    this.#connect(owner).then(
      () => {
        // Stopped before it left.
        if (this.#turns.isDropped(answer.id)) this.#turns.end(answer.id);
        else this.#ask(turn, answer.id);
      },
      // A lost connection has ended the answer already.
      () => this.#turns.end(answer.id),
    );
    return true;
  }

  #ask(asked: AssistantTurn, messageId: string): void {
    const { client } = this.#connection;
    const limits = client?.sessionInfo?.limits;
    if (limits && asked.text.length > limits.maxPromptCharacters) {
      this.#fail(messageId, describeTooLong(limits));
      return;
    }
    const turn = limits ? fitToLimits(asked, limits) : asked;
    try {
      client?.sendTurn(turn);
      this.#turns.ask(turn, messageId);
    } catch (failure) {
      this.#fail(messageId, describeConnectionFailure(failure));
    }
  }

  /** Stops the running answer, which keeps what was said so far. */
  cancel(): void {
    const messageId = this.state.activeAssistantMessageId;
    if (!messageId) return;
    this.#buffer.drop(messageId);
    this.#leaveTurn(messageId);
    const streamedText = this.streamTextStore.getText(messageId);
    this.apply({ type: 'cancelMessage', messageId, streamedText, at: now() });
    this.onAnswerEnd();
  }

  retryConnection(): void {
    const { activeAssistantMessageId } = this.state;
    // It was to come over the connection that ends here.
    if (activeAssistantMessageId) this.#fail(activeAssistantMessageId, describeConnectionFailure());
    this.#connection.drop();
    this.apply({ type: 'clearError' });
    this.#reconnect();
  }

  #replace(state: AskNuvraState): void {
    this.#connection.drop();
    this.#turns.clear();
    this.#buffer.clear();
    this.#isTurnLeft = false;
    this.#hasLostConnection = false;
    this.apply({ type: 'replace', state });
    this.streamTextStore.clear();
  }

  /** A failure is shown, and ends the running answer, before the caller hears of it. */
  async #connect(owner: AssistantOwner) {
    try {
      return await this.#connection.connect(owner, this.state.conversation.id);
    } catch (failure) {
      if (!(failure instanceof StaleAssistantOwnerError)) {
        this.#loseConnection(describeConnectionFailure(failure));
      }
      throw failure;
    }
  }

  #reconnect(): void {
    const { owner } = this;
    if (owner) this.#connect(owner).catch(() => undefined);
  }

  #handleStatus(status: AssistantConnectionStatus): void {
    this.apply({ type: 'connection', status });
    if (status === 'reconnecting') this.#turns.noteCut();
    if (status === 'connected') {
      if (this.#isTurnLeft) this.#connection.client?.cancelTurn();
      if (this.#hasLostConnection) this.apply({ type: 'clearError' });
      this.#isTurnLeft = false;
      this.#hasLostConnection = false;
    }
    // It gave up by itself. Otherwise whoever asked for the connection learns more.
    if (status === 'failed' && !this.#connection.isConnecting) {
      this.#loseConnection(describeConnectionFailure());
    }
  }

  #loseConnection(message: string): void {
    const { activeAssistantMessageId } = this.state;
    this.#hasLostConnection = true;
    this.apply({ type: 'fail', message });
    if (activeAssistantMessageId) this.#fail(activeAssistantMessageId, message);
  }

  /** Ends an answer that will not go on, so that the next question can be asked. */
  #fail(messageId: string, message: string): void {
    this.#buffer.flush();
    this.#leaveTurn(messageId);
    const streamedText = this.streamTextStore.getText(messageId);
    this.apply({ type: 'fail', message, messageId, streamedText, at: now() });
    this.onAnswerEnd();
  }

  /** Nobody waits for the answer any more. The assistant is told so as soon as it can be. */
  #leaveTurn(messageId: string): void {
    const turn = this.#turns.drop(messageId);
    const { client } = this.#connection;
    if (!turn) return;
    if (client?.connected) client.cancelTurn(turn.turnId);
    else this.#isTurnLeft = true;
  }

  #handleEvent(event: AssistantServerEvent): void {
    if (event.type === 'session.ready') {
      for (const { turn, messageId } of this.#turns.takeLost()) this.#ask(turn, messageId);
      return;
    }
    const messageId = this.#turns.messageOf(event, this.state.activeAssistantMessageId);
    if (!messageId) {
      if (event.type !== 'session.error') return;
      this.apply({ type: 'fail', message: event.message });
      trackFailure(event.code);
      return;
    }
    const isEnd = ['turn.completed', 'turn.cancelled', 'turn.failed', 'session.error'].includes(event.type);
    if (this.#turns.isDropped(messageId)) {
      // It was stopped before it had a name.
      if (event.type === 'turn.accepted') this.#connection.client?.cancelTurn(event.turnId);
      if (isEnd) this.#turns.end(messageId);
      return;
    }
    if (event.type === 'response.delta') {
      this.#buffer.append(messageId, event.delta);
      return;
    }

    this.#buffer.flush();
    const streamedText = this.streamTextStore.getText(messageId);
    this.apply({ type: 'serverEvent', messageId, event, streamedText, at: now() });
    if (!isEnd) return;
    this.#turns.end(messageId);
    if (event.type === 'turn.failed' || event.type === 'session.error') trackFailure(event.code);
    if (event.type === 'turn.completed') {
      const answer = this.state.conversation.messages.find(({ id }) => id === messageId);
      void track(ANALYTICS_EVENTS.ASK_NUVRA_ANSWER_COMPLETED, {
        feature: 'ask_nuvra',
        private_context_used: event.privateContextUsed,
        artifact_count: answer?.artifacts.length ?? 0,
      });
    }
    this.onAnswerEnd();
  }
}

const trackFailure = (code: string) =>
  void track(ANALYTICS_EVENTS.ASK_NUVRA_ANSWER_FAILED, { feature: 'ask_nuvra', code });
