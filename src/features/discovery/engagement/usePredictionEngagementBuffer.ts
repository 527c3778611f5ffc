import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { noteOwner } from '@/core/session/owner';
import { subscribeToAppState } from '@/platform/appState';
import {
  createPredictionEngagementBuffer,
  type PredictionEngagementBufferOptions,
} from './PredictionEngagementBuffer';

/** One buffer for as long as the calling screen lives. Only `sender`, `scope` and `authenticated` may change later. */
export function usePredictionEngagementBuffer(options: PredictionEngagementBufferOptions) {
  const { authenticated, scope, sender } = options;
  const latestSender = useRef(sender);
  const [buffer, setBuffer] = useState(() => createPredictionEngagementBuffer(options));
  const startAnew = useEffectEvent(() => setBuffer(createPredictionEngagementBuffer(options)));

  useEffect(() => {
    latestSender.current = sender;
  }, [sender]);

  useEffect(() => {
    buffer.setScope(scope);
    // A screen that closes because its person signed out must not report with the next person's session.
    const owner = noteOwner();
    buffer.setSender(async (batch) => {
      owner.assertCurrent();
      await latestSender.current(batch);
    });
  }, [buffer, scope]);

  useEffect(() => buffer.setAuthenticated(authenticated), [buffer, authenticated]);

  useEffect(() => {
    // While developing, every screen is closed and opened once more before it is shown.
    if (buffer.isDisposed) return startAnew();
    const stop = subscribeToAppState((state) => void buffer.handleAppStateChange(state));
    return () => {
      stop();
      void buffer.dispose();
    };
  }, [buffer]);

  return buffer;
}
