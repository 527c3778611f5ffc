import type { AskParams } from './privateContext';

/** Has the assistant begin by itself, with its own question about the event. */
export const ASK_NUVRA_EVENT_INTELLIGENCE_MODE = 'event_intelligence';

interface AskedEvent {
  /** Names the event across venues. */
  id: string;
  platform: string;
  slug: string;
  title: string;
}

/** What the assistant is opened with from the page of an event. Each request is one of its own. */
export const buildEventAskParams = ({ id, platform, slug, title }: AskedEvent): AskParams => ({
  autoAsk: ASK_NUVRA_EVENT_INTELLIGENCE_MODE,
  contextKind: 'event',
  contextNonce: String(Date.now()),
  unifiedEventId: id,
  eventId: id,
  platform,
  slug,
  label: title,
});
