import { captureHyperliquidError } from '../errors';
import { openStream, type Stream, type StreamOptions, type Subscribe } from './stream';

/** One holder's share of a stream. */
export interface RetainHandle {
  /** Settles when the first start is over; that does not mean that the stream is live. Never fails. */
  ready: Promise<void>;
  release(): Promise<void>;
}

interface FailureReport {
  operation: string;
  feature?: string;
  context?: Record<string, unknown>;
}

/** Live data fails in the background: screens keep what they have, and nobody is told but us. */
export function reportRealtimeFailure(error: unknown, report: FailureReport): void {
  captureHyperliquidError(error, { feature: 'perps-realtime', ...report, level: 'warning' });
}

interface SharedStreamOptions<Holder> extends Pick<StreamOptions, 'client'> {
  /** `holders` gives what the holders of that moment brought along, such as listeners. */
  start(subscribe: Subscribe, holders: () => Holder[]): Promise<unknown>;
  failure: FailureReport;
  holder?: Holder;
}

interface Session<Holder> {
  stream: Stream;
  shares: Set<{ holder?: Holder }>;
}

/** Streams shared by key: the first holder opens one with its own options, and the last one to leave closes it. */
export function createSharedStreams<Holder = never>() {
  const sessions = new Map<string, Session<Holder>>();

  function end(key: string, session: Session<Holder>): Promise<void> {
    // After a failed start, the key may belong to a newer session.
    if (sessions.get(key) === session) sessions.delete(key);
    return session.stream.close();
  }

  function begin(key: string, { client, start, failure }: SharedStreamOptions<Holder>): Session<Holder> {
    const holders = () => [...session.shares].flatMap(({ holder }) => (holder === undefined ? [] : [holder]));
    const session: Session<Holder> = {
      shares: new Set(),
      stream: openStream({
        client,
        start: (subscribe) => start(subscribe, holders),
        onFailure(error) {
          void end(key, session);
          reportRealtimeFailure(error, failure);
        },
      }),
    };
    sessions.set(key, session);
    return session;
  }

  return {
    retain(key: string, options: SharedStreamOptions<Holder>): RetainHandle {
      const session = sessions.get(key) ?? begin(key, options);
      const share = { holder: options.holder };
      session.shares.add(share);
      return {
        ready: session.stream.ready,
        async release() {
          session.shares.delete(share);
          if (session.shares.size === 0) await end(key, session);
        },
      };
    },
    /** Closes every stream, whoever still holds it. */
    closeAll(): void {
      for (const [key, session] of sessions) void end(key, session);
    },
  };
}

/** For an effect: the clean-up that gives the share back. */
export const releaseOnCleanup = (handle: RetainHandle) => () => void handle.release();
