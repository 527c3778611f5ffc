import { useQuery } from '@tanstack/react-query';
import * as v from 'valibot';
import { segment } from '@/core/backendPaths';
import { isRecord, parseJson, readText } from '@/core/records';
import { AnyText, anyItems, Figure, FilledText, Flag, knownItems, maybe, orNull } from '@/core/schemas';
import { SERVER_URL } from '@/core/sdk/environment';
import { NuvraError } from '@/core/sdk/NuvraError';
import { sendToBackend } from '@/core/sdk/sendToBackend';

const summary = {
  id: FilledText,
  slug: FilledText,
  publishedAt: AnyText,
  readTimeMinutes: Figure,
  /** Not published yet, and shown all the same. */
  preview: Flag,
  headline: FilledText,
  dek: AnyText,
  leadMetric: orNull(v.object({ value: FilledText, label: maybe(v.string()) })),
};

const DailyBriefSummary = v.object(summary);
export type DailyBriefSummary = v.InferOutput<typeof DailyBriefSummary>;

const ArchivePage = v.object({ briefs: knownItems(DailyBriefSummary) });

const StoryItem = v.object({
  id: FilledText,
  text: v.string(),
  inlineLinks: anyItems(
    v.object({
      id: FilledText,
      /** A phrase of the text. */
      label: FilledText,
      /** A screen of this app: a second slash, or a backslash, would lead out of it. */
      route: v.pipe(v.string(), v.regex(/^\/(?![/\\])/)),
    }),
  ),
});
export type DailyBriefStoryItem = v.InferOutput<typeof StoryItem>;

const DailyBrief = v.object({
  ...summary,
  stories: anyItems(v.object({ id: FilledText, title: AnyText, items: anyItems(StoryItem) })),
});
export type DailyBrief = v.InferOutput<typeof DailyBrief>;

export const dailyBriefQueryKeys = {
  all: ['daily-briefs'],
  archive: ['daily-briefs', 'published'],
  detail: (slug: string | undefined) => ['daily-briefs', 'detail', slug || 'missing'] as const,
} as const;

/** Briefs are public: no token goes along. */
const requestBriefs = (path: string, signal?: AbortSignal): Promise<unknown> =>
  sendToBackend(`${SERVER_URL}/daily-briefs${path}`, { signal }, readBriefs);

async function readBriefs(response: Response): Promise<unknown> {
  const body = parseJson(await response.text());
  const record = isRecord(body) ? body : {};
  if (!response.ok) {
    const message = readText(record.message) ?? `Zedid Eredi request failed (${response.status})`;
    throw new NuvraError(message, 'DAILY_BRIEFS_FAILED', response.status);
  }
  if (record.data === undefined) throw new Error('Zedid Eredi returned an invalid response');
  return record.data;
}

/** The newest issues. */
export async function fetchPublishedDailyBriefs({
  limit = 20,
  cursor,
  signal,
}: {
  limit?: number;
  cursor?: string;
  signal?: AbortSignal;
} = {}) {
  const query = new URLSearchParams({ limit: String(limit), ...(cursor && { cursor }) });
  return v.parse(ArchivePage, await requestBriefs(`?${query}`, signal));
}

export async function fetchDailyBriefBySlug(slug: string, signal?: AbortSignal): Promise<DailyBrief> {
  const data = await requestBriefs(`/${segment(slug)}`, signal);
  return v.parse(v.object({ brief: DailyBrief }), data).brief;
}

const keeping = { staleTime: 300_000, gcTime: 1_800_000 } as const;

export function usePublishedDailyBriefs() {
  return useQuery({
    queryKey: dailyBriefQueryKeys.archive,
    queryFn: ({ signal }) => fetchPublishedDailyBriefs({ signal }),
    ...keeping,
  });
}

export function useDailyBriefBySlug(slug: string | undefined) {
  return useQuery({
    queryKey: dailyBriefQueryKeys.detail(slug),
    queryFn: ({ signal }) => fetchDailyBriefBySlug(slug ?? '', signal),
    enabled: Boolean(slug),
    ...keeping,
  });
}
