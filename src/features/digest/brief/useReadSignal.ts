import { useEffect, useRef } from 'react';
import type { NativeScrollEvent, NativeSyntheticEvent } from 'react-native';
import { useAuth } from '@/core/auth/AuthProvider';
import { useFeatureFlag } from '@/core/sdk/featureFlags';
import { useRecordSocialDigestValue } from '../digestQueries';

/** So close to the end, the last line has been seen. */
const END_ROOM = 24;

/** Tells the digest, once a visit, that the person has read this issue to its end. Hand it every scroll. */
export function useReadSignal(slug: string | undefined) {
  const { user } = useAuth();
  const isOffered = useFeatureFlag('socialMorningDigest');
  const { mutate } = useRecordSocialDigestValue();
  const recorded = useRef<string | null>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: another issue is another visit
  useEffect(() => {
    recorded.current = null;
  }, [slug]);

  return ({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>): void => {
    if (!slug || !user || !isOffered || recorded.current === slug) return;
    const { contentOffset, layoutMeasurement, contentSize } = nativeEvent;
    if (contentOffset.y + layoutMeasurement.height < contentSize.height - END_ROOM) return;
    recorded.current = slug;
    mutate({ kind: 'daily_brief_read', reference: slug });
  };
}
