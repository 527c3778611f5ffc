import { useFeatureFlag } from '@/core/sdk/featureFlags';
import { enterAskNuvra } from './askEntry';
import { openAsk } from './openAsk';

/** What the assistant's button in a tab's header does; nothing while the assistant is off, and no button then. */
export function useAskFromHeader(source: string): (() => void) | undefined {
  const isOn = useFeatureFlag('askNuvra');
  if (!isOn) return undefined;
  return () => {
    const entryKey = enterAskNuvra(source);
    openAsk(entryKey ? { entry: 'fab', entryKey } : {});
  };
}
