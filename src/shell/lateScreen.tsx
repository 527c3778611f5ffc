import type { ComponentType } from 'react';
import { useTranslation } from '@/ui/language';
import { type Late, late, useIsSlow, useLate } from '@/ui/late';
import { BackgroundGradient } from '@/ui/layout/BackgroundGradient';
import { Loading } from './start/Loading';

/**
 * A screen that is loaded when its route is opened. Every route but those of the first screen is one. Another language
 * builds it anew, below other screens too: many texts are made outside components, which a change does not reach.
 */
export function lateScreen<Name extends string>(
  importFile: () => Promise<Record<NoInfer<Name>, ComponentType>>,
  name: Name,
): ComponentType {
  return showLate(late(importFile, name));
}

/** The same for a screen that is fetched before its route is opened. */
export function showLate(screen: Late<ComponentType>): ComponentType {
  return () => <LateScreen screen={screen} />;
}

function LateScreen({ screen }: { screen: Late<ComponentType> }) {
  const Screen = useLate(screen);
  const { language } = useTranslation();
  const isSlow = useIsSlow(!Screen);
  if (Screen) return <Screen key={language} />;
  return isSlow ? <Loading /> : <BackgroundGradient />;
}
