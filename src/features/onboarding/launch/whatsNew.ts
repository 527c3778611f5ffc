import { useQuery } from '@tanstack/react-query';
import * as v from 'valibot';
import { retryOnce } from '@/core/query/queryClient';
import { AnyText, anyItems, FilledText, maybe, plainObject } from '@/core/schemas';
import { API_TIMEOUT, SERVER_URL } from '@/core/sdk/environment';
import { NuvraError } from '@/core/sdk/NuvraError';
import { sendToBackend } from '@/core/sdk/sendToBackend';
import { build } from '@/platform/build';

const optionalText = maybe(v.string());

const Announcement = v.object({
  id: FilledText,
  title: AnyText,
  subtitle: optionalText,
  imageUrl: optionalText,
  highlights: anyItems(v.object({ title: FilledText, description: AnyText })),
  /** Names the only button. */
  ctaLabel: optionalText,
  /** Where it leads: a path of the app or any other address. */
  ctaUrl: optionalText,
});

/** News of the app, told once on every device. */
export type WhatsNewAnnouncement = v.InferOutput<typeof Announcement>;

const Answer = plainObject({ success: v.literal(true), data: v.nullish(Announcement) });

const FAILURE = "Failed to load what's new";
const HOUR_MS = 3_600_000;

/** The present announcement, or null when there is none. Everybody gets the same one. */
function fetchWhatsNew(): Promise<WhatsNewAnnouncement | null> {
  const query = new URLSearchParams({ platform: 'android', appVersion: build.version ?? '1.0.0' });
  const request = { headers: { 'Content-Type': 'application/json' }, timeoutMs: API_TIMEOUT };
  return sendToBackend(`${SERVER_URL}/whats-new?${query}`, request, async (response) => {
    if (!response.ok) {
      throw new NuvraError(`${FAILURE}: ${response.status}`, 'WHATS_NEW_FAILED', response.status);
    }
    const answer = v.safeParse(Answer, await response.json());
    if (!answer.success) throw new Error(FAILURE);
    return answer.output.data ?? null;
  });
}

export function useWhatsNew(enabled = true) {
  return useQuery({
    queryKey: ['whats-new'],
    queryFn: fetchWhatsNew,
    staleTime: HOUR_MS,
    gcTime: 6 * HOUR_MS,
    retry: retryOnce,
    enabled,
  });
}
