import { createStore } from 'zustand/vanilla';
import { t } from '@/ui/language';
import type { PendingAssistantOrder } from '../trade/pendingOrder';
import { StaleAssistantOwnerError } from './assistantOwner';
import { getAssistantUserHash, listAssistantConversations } from './conversationStore';
import type { LiveConversation } from './LiveConversation';
import { forgetMark, keepConversation, openConversation, removeConversation } from './savedConversations';
import type { AssistantConversationSummary } from './savedRecords';

const historyUnavailable = () =>
  t('assistant.storage.unavailable', 'Conversation history is unavailable on this device.');

const isStale = (failure: unknown): boolean => failure instanceof StaleAssistantOwnerError;

export type HistoryReading = 'loading' | 'failed' | 'complete';

/** What the device keeps of the person's conversations, and of the orders that left from them. */
export class ConversationArchive {
  readonly list = createStore<readonly AssistantConversationSummary[]>(() => []);
  /** Whether the list has been read: only then an empty one means that nothing is kept. */
  readonly reading = createStore<HistoryReading>(() => 'loading');
  readonly #live: LiveConversation;
  /** Where each order was marked: when it settles, another conversation may be on screen. */
  readonly #markedIn = new Map<string, string>();
  #saving: Promise<void> = Promise.resolve();
  /** Of several that are to be opened, only the latest may come on screen. */
  #openings = 0;

  constructor(live: LiveConversation) {
    this.#live = live;
    live.onAnswerEnd = () => {
      this.#saving = this.#save();
    };
  }

  refresh = (): Promise<void> => this.#withHash(async () => undefined);

  clear(): void {
    this.#openings += 1;
    this.list.setState([], true);
    this.reading.setState('loading', true);
  }

  startNew(): void {
    this.#openings += 1;
    this.#live.show();
  }

  /** False when it could not be opened, or when something else was asked for meanwhile. */
  async open(conversationId: string): Promise<boolean> {
    const { owner } = this.#live;
    if (!owner) return false;
    this.#openings += 1;
    // What is saved of it may be older than what is on screen.
    if (conversationId === this.#live.state.conversation.id) return true;
    const opening = this.#openings;
    const isLatest = () => opening === this.#openings && owner.isCurrent();
    try {
      const conversation = await openConversation(await getAssistantUserHash(owner.userId), conversationId);
      if (!isLatest()) return false;
      if (conversation) this.#live.show(conversation);
      else {
        this.#tell(
          t('assistant.storage.missing', 'That conversation is no longer available on this device.'),
        );
      }
      return conversation !== null;
    } catch {
      if (isLatest()) {
        this.#tell(
          t('assistant.storage.unreadable', 'That conversation could not be opened from this device.'),
        );
      }
      return false;
    }
  }

  async delete(conversationId: string): Promise<void> {
    const { owner } = this.#live;
    if (!owner) return;
    const isOnScreen = () => this.#live.state.conversation.id === conversationId;
    // An answer that ends is saved, and must not bring the conversation back.
    if (isOnScreen()) this.#live.cancel();
    await this.#saving;
    try {
      await owner.settle(removeConversation(await getAssistantUserHash(owner.userId), conversationId));
    } catch (failure) {
      if (isStale(failure)) return;
      this.#tell(
        t('assistant.storage.undeletable', 'That conversation could not be deleted from this device.'),
      );
      return;
    }
    if (isOnScreen()) this.startNew();
    await this.refresh();
  }

  /** Tries again to save what could not be saved. */
  retry(): Promise<void> {
    const { activeAssistantMessageId, conversation } = this.#live.state;
    return activeAssistantMessageId || conversation.messages.length === 0 ? this.refresh() : this.#save();
  }

  /**
   * Call it before an order leaves, and send the order only once this has settled: its mark is then on the device, so
   * that nobody buys twice because an answer was lost.
   */
  async markPendingOrder(
    sourceMessageId: string,
    sourceArtifactId: string,
    { orderId, idempotencyKey, accountId, strategy }: PendingAssistantOrder,
  ): Promise<void> {
    const { owner } = this.#live;
    if (!owner) throw new StaleAssistantOwnerError();
    const userHash = await owner.settle(getAssistantUserHash(owner.userId));
    const before = this.#live.state;
    this.#live.apply({
      type: 'markPendingOrder',
      sourceMessageId,
      sourceArtifactId,
      orderId,
      idempotencyKey,
      accountId,
      strategy,
      submittedAt: new Date().toISOString(),
    });
    const { conversation } = this.#live.state;
    if (this.#live.state === before) throw new Error('The source transaction is no longer available');
    this.#markedIn.set(orderId, conversation.id);
    try {
      await owner.settle(keepConversation(userHash, conversation));
    } catch (failure) {
      // The order never leaves, and its mark would read "Check" for good.
      await this.#clearMark(userHash, orderId).catch(() => undefined);
      if (isStale(failure) || !owner.isCurrent()) throw failure;
      const message = t(
        'assistant.storage.orderNotSecured',
        'This pending order could not be secured on this device, so it was not submitted.',
      );
      this.#tell(message);
      // The card shows it, too.
      throw new Error(message);
    }
    this.#tell(null);
  }

  /** The order's fate is known, or it never left: its source can be traded again. */
  async clearPendingOrder(orderId: string): Promise<void> {
    const { owner } = this.#live;
    if (!owner) return;
    try {
      await owner.settle(this.#clearMark(await getAssistantUserHash(owner.userId), orderId));
    } catch (failure) {
      if (!isStale(failure) && !this.#live.state.persistenceError) this.#tell(historyUnavailable());
    }
  }

  async #clearMark(userHash: string, orderId: string): Promise<void> {
    const conversationId = this.#markedIn.get(orderId) ?? this.#live.state.conversation.id;
    this.#live.apply({ type: 'clearPendingOrder', orderId });
    await forgetMark(userHash, conversationId, orderId);
  }

  #tell(message: string | null): void {
    this.#live.apply({ type: 'persistenceError', message });
  }

  #save(): Promise<void> {
    const { conversation } = this.#live.state;
    return this.#withHash((userHash) => keepConversation(userHash, conversation));
  }

  /** Afterwards the history is up to date, or the person reads that there is none. */
  async #withHash(work: (userHash: string) => Promise<void>): Promise<void> {
    const { owner } = this.#live;
    if (!owner) return;
    try {
      const userHash = await getAssistantUserHash(owner.userId);
      await owner.settle(work(userHash));
      this.list.setState(await owner.settle(listAssistantConversations(userHash)), true);
      this.reading.setState('complete', true);
      this.#tell(null);
    } catch (failure) {
      if (isStale(failure)) return;
      if (this.reading.getState() === 'loading') this.reading.setState('failed', true);
      this.#tell(historyUnavailable());
    }
  }
}
