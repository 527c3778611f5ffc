import { createContext, type ReactNode, useContext, useEffect, useState } from 'react';
import { useStore } from 'zustand';
import { useBalanceRefresh } from '@/core/assets/portfolio/balanceRefresh';
import { createRequestTracker } from './requestTracker';
import { subscribeToTrackedRequestTerminalEvents } from './terminalEvents';
import type { TrackedRequest, TrackedRequestOptions } from './trackedRequests';

export interface RequestTracker {
  /** The latest ten, newest first. */
  requests: readonly TrackedRequest[];
  /** Runs the work under a toast that becomes its outcome. Passes on its result or failure. */
  trackRequest<Result>(options: TrackedRequestOptions<Result>): Promise<Result>;
  dismissRequest(id: string): void;
}

/** While nobody is signed in, work only runs. */
const standBy: RequestTracker = {
  requests: [],
  trackRequest: async ({ action }) => action(),
  dismissRequest: () => undefined,
};

const RequestTrackerContext = createContext(standBy);

export const useRequestTracker = (): RequestTracker => useContext(RequestTrackerContext);

/** Tells one signed-in person how their long-running transfers go. */
export function RequestTrackerProvider({ children }: { children: ReactNode }) {
  const { scheduleBalanceRefresh } = useBalanceRefresh();
  const [{ store, trackRequest, dismissRequest, handleTerminalEvent }] = useState(() =>
    createRequestTracker(scheduleBalanceRefresh),
  );
  useEffect(() => subscribeToTrackedRequestTerminalEvents(handleTerminalEvent), [handleTerminalEvent]);
  const { requests } = useStore(store);
  return (
    <RequestTrackerContext value={{ requests, trackRequest, dismissRequest }}>
      {children}
    </RequestTrackerContext>
  );
}
