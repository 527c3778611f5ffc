import type { ReactNode } from 'react';
import { createStore } from 'zustand';
import type { RequestMetadata, TrackedRequestTerminalEvent } from './terminalEvents';

export interface TrackedRequestOptions<Result = unknown> {
  /** The kind of request, for reports: "refund". */
  type: string;
  /** The toasts' titles are made from it, unless they are given. */
  label: string;
  /** Runs once at most. When it returns, the request counts as a success. */
  action(): Promise<Result>;
  metadata?: RequestMetadata;
  /** Ties the request to a terminal event, which overrules whatever `action` says. */
  correlationKey?: string;
  /** After a success. Default: true. */
  refreshBalances?: boolean;

  pendingLabel?: string;
  pendingIcon?: ReactNode;

  successLabel?: string;
  successIcon?: ReactNode;
  successDescription?(result: Result): string | null | undefined;
  successMetadata?(result: Result): RequestMetadata | undefined;
  successAction?(result: Result): { label: string; onClick(): void } | null | undefined;

  errorLabel?: string;
  errorDescription?(error: unknown): string | null | undefined;
  errorMetadata?(error: unknown): RequestMetadata | undefined;

  /** Say true for a lost answer, or it is called failed. The request then waits for its terminal event. */
  isPendingError?(error: unknown): boolean;
  pendingErrorLabel?: string;
  pendingErrorDescription?(error: unknown): string | null | undefined;
  /** For an event that ends the request after `trackRequest` has returned or failed. */
  onTerminalEvent?(event: TrackedRequestTerminalEvent<Result>): unknown;
}

export interface TrackedRequest {
  id: string;
  type: string;
  label: string;
  status: 'processing' | 'success' | 'error';
  createdAt: number;
  updatedAt: number;
  metadata: RequestMetadata;
  toastId: string;
  error: string | null;
  correlationKey?: string;
}

const MOST_REQUESTS = 10;

/** The latest requests, newest first. */
export function createRequestList() {
  const store = createStore<{ requests: readonly TrackedRequest[] }>(() => ({ requests: [] }));
  const change = (next: (requests: readonly TrackedRequest[]) => TrackedRequest[]) =>
    store.setState(({ requests }) => ({ requests: next(requests) }));
  const end = (id: string, ending: Pick<TrackedRequest, 'status' | 'error'>, more: RequestMetadata = {}) =>
    change((requests) =>
      requests.map((request) =>
        request.id === id
          ? { ...request, ...ending, updatedAt: Date.now(), metadata: { ...request.metadata, ...more } }
          : request,
      ),
    );
  return {
    store,
    start(id: string, { type, label, metadata = {}, correlationKey }: TrackedRequestOptions): void {
      const now = Date.now();
      const times = { createdAt: now, updatedAt: now };
      const request = { id, toastId: id, type, label, metadata, correlationKey, error: null, ...times };
      change((requests) =>
        [{ ...request, status: 'processing' as const }, ...requests.filter((other) => other.id !== id)].slice(
          0,
          MOST_REQUESTS,
        ),
      );
    },
    resolve: (id: string, metadata?: RequestMetadata) =>
      end(id, { status: 'success', error: null }, metadata),
    fail: (id: string, error: string, metadata?: RequestMetadata) =>
      end(id, { status: 'error', error }, metadata),
    dismiss: (id: string) => change((requests) => requests.filter((request) => request.id !== id)),
  };
}
