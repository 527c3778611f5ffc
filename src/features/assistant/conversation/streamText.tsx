import { createContext, type ReactNode, useContext, useSyncExternalStore } from 'react';

/** Answer texts while they stream, outside React: a new piece draws only the row that shows it. */
export interface AssistantStreamTextStore {
  appendText(messageId: string, text: string): void;
  setText(messageId: string, text: string): void;
  getText(messageId: string): string | undefined;
  clear(): void;
  subscribe(messageId: string, listener: () => void): () => void;
}

export function createAssistantStreamTextStore(): AssistantStreamTextStore {
  const texts = new Map<string, string>();
  const listeners = new Map<string, Set<() => void>>();

  function notify(messageId: string) {
    for (const listener of [...(listeners.get(messageId) ?? [])]) listener();
  }

  function setText(messageId: string, text: string) {
    if (texts.get(messageId) === text) return;
    texts.set(messageId, text);
    notify(messageId);
  }

  return {
    setText,
    getText: (messageId) => texts.get(messageId),
    appendText(messageId, text) {
      if (text) setText(messageId, (texts.get(messageId) ?? '') + text);
    },
    clear() {
      const messageIds = [...texts.keys()];
      texts.clear();
      messageIds.forEach(notify);
    },
    subscribe(messageId, listener) {
      const own = listeners.get(messageId) ?? new Set();
      listeners.set(messageId, own.add(listener));
      return () => {
        own.delete(listener);
        if (own.size === 0 && listeners.get(messageId) === own) listeners.delete(messageId);
      };
    },
  };
}

const StreamTextContext = createContext(createAssistantStreamTextStore());

interface ProviderProps {
  store: AssistantStreamTextStore;
  children: ReactNode;
}

export function AssistantStreamTextProvider({ store, children }: ProviderProps) {
  return <StreamTextContext value={store}>{children}</StreamTextContext>;
}

/** The message's live text, or `fallbackText` when none streams. */
export function useAssistantStreamText(messageId: string, fallbackText: string): string {
  const store = useContext(StreamTextContext);
  const text = useSyncExternalStore(
    (listener) => store.subscribe(messageId, listener),
    () => store.getText(messageId),
  );
  return text ?? fallbackText;
}
