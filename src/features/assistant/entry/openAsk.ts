import { useFeatureFlag } from '@/core/sdk/featureFlags';
import { openScreen } from '@/frame/navigationGuard';
import type { AskParams } from './privateContext';

/** Opens the assistant, about what the parameters name. */
export const openAsk = (params: AskParams): void => openScreen({ pathname: '/ask', params });

/** Asks about what a screen shows. Undefined while that can't be done: then no control is drawn. */
export function useAskAbout(buildParams: () => AskParams | null): (() => void) | undefined {
  const isOn = useFeatureFlag('askNuvra');
  if (!isOn || !buildParams()) return undefined;
  return () => {
    // Built anew, because each request is one of its own.
    const params = buildParams();
    if (params) openAsk(params);
  };
}
