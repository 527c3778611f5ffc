import type { ComponentType } from 'react';
import { type Late, late, useIsSlow, useLate } from '@/ui/late';
import { BackgroundGradient } from '@/ui/layout/BackgroundGradient';
import { Loading } from './start/Loading';

/** A screen that is loaded when its route is opened. Every route but those of the first screen is one. */
export function lateScreen<Name extends string>(
  importFile: () => Promise<Record<NoInfer<Name>, ComponentType>>,
  name: Name,
): ComponentType {
  const screen = late(importFile, name);
  return () => <LateScreen screen={screen} />;
}

function LateScreen({ screen }: { screen: Late<ComponentType> }) {
  const Screen = useLate(screen);
  const isSlow = useIsSlow(!Screen);
  if (Screen) return <Screen />;
  return isSlow ? <Loading /> : <BackgroundGradient />;
}
