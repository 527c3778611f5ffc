import { useNavigation } from 'expo-router';
import { useEffect, useEffectEvent } from 'react';
import { useTranslation } from '@/ui/language';
import { ASK_NUVRA_EVENT_INTELLIGENCE_MODE } from '../entry/eventAsk';
import type { AskNuvraRouteParams } from './attachedContext';

/** Requests whose question was asked already. */
const askedNonces = new Set<string>();

/**
 * Asks the first question for whoever comes from the page of an event. It is always the same one: no link can put words
 * into somebody's mouth.
 */
export function useAutoQuestion(
  { autoAsk, contextKind, contextNonce }: AskNuvraRouteParams,
  ask: (question: string) => boolean,
): void {
  const { t } = useTranslation();
  const navigation = useNavigation<{ setParams(params: AskNuvraRouteParams): void }>();
  const isWanted = autoAsk === ASK_NUVRA_EVENT_INTELLIGENCE_MODE && contextKind === 'event';
  const start = useEffectEvent((nonce: string) => {
    if (askedNonces.has(nonce)) return;
    if (!ask(t('assistant.auto.event', 'What do the current odds say?'))) return;
    askedNonces.add(nonce);
    // Used up, also for a page that is loaded anew.
    navigation.setParams({ autoAsk: undefined });
  });
  useEffect(() => {
    if (isWanted && contextNonce) start(contextNonce);
  }, [isWanted, contextNonce]);
}
