import { type Href, router, useFocusEffect, useLocalSearchParams } from 'expo-router';
import { useCallback } from 'react';
import { MarketsSection } from '@/features/discovery/MarketsSection';
import { GLOBAL_DESTINATION_ROUTES } from '@/frame/tabs/destinations';
import { useTranslation } from '@/ui/language';
import { lateScreen } from '../lateScreen';
import { getLegacyPredictionSectionTarget } from '../routes/legacyTargets';

const SECTIONS = {
  prediction: MarketsSection,
  sports: lateScreen(() => import('@/features/sports/hub/SportsSection'), 'SportsSection'),
  'up-or-down': lateScreen(() => import('./tabScreens'), 'UpOrDownSection'),
};

/** What one of the three trading tabs shows. Only the markets load with the app. */
export function PredictionGlobalTabScreen({ section }: { section: keyof typeof SECTIONS }) {
  const { language } = useTranslation();
  const Section = SECTIONS[section];
  // Many texts are made outside components, which a change of language does not reach.
  return <Section key={language} />;
}

export function SportsTabScreen() {
  return <PredictionGlobalTabScreen section="sports" />;
}

export function UpOrDownTabScreen() {
  return <PredictionGlobalTabScreen section="up-or-down" />;
}

/** The markets, unless an old link asks for something that has moved to another tab. */
export function MarketsTabScreen() {
  const { pathname } = getLegacyPredictionSectionTarget(useLocalSearchParams());
  const hasMoved = pathname !== GLOBAL_DESTINATION_ROUTES.markets;
  useFocusEffect(
    useCallback(() => {
      if (!hasMoved) return;
      // A tab keeps its parameters: with them it would send the person on at every visit.
      router.setParams({ section: undefined, tab: undefined });
      router.replace(pathname as Href);
    }, [hasMoved, pathname]),
  );
  return hasMoved ? null : <PredictionGlobalTabScreen section="prediction" />;
}
