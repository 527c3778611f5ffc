import { useEffect, useEffectEvent, useState } from 'react';
import { buildUsernameCandidates } from '@/features/settings/username/usernames';

const MOST_SUGGESTIONS = 3;

/** What the suggested names are like. */
export interface SuggestionSeed {
  source: 'x' | 'typed';
  seed: string;
  /** Never suggested. */
  excluded?: string;
}

/** Up to three free names like the seed. */
export function useUsernameSuggestions(
  from: SuggestionSeed | null,
  checkUsername: (name: string) => Promise<boolean>,
): string[] {
  const [result, setResult] = useState<{ key: string; names: string[] }>();
  const seed = from?.seed ?? '';
  const excluded = from?.excluded ?? '';
  const key = `${seed}|${excluded}`;

  const findFree = useEffectEvent(async (candidates: string[]) => {
    const answers = await Promise.allSettled(candidates.map(checkUsername));
    const isFree = (index: number) => {
      const answer = answers[index];
      return answer?.status === 'fulfilled' && answer.value;
    };
    return candidates.filter((_, index) => isFree(index)).slice(0, MOST_SUGGESTIONS);
  });
  useEffect(() => {
    if (!seed) return;
    let isWanted = true;
    void findFree(buildUsernameCandidates(seed, excluded)).then((names) => {
      if (isWanted) setResult({ key, names });
    });
    return () => {
      isWanted = false;
    };
  }, [seed, excluded, key]);

  return result?.key === key ? result.names : [];
}
