import type { ReactNode } from 'react';
import { View } from 'react-native';
import { ArrivingContent } from '@/ui/motion/ContentSwap';

/** More would keep a list moving while it is read. */
const ARRIVING_ROWS = 3;

/** Lets the first rows of a list fade in. */
export function AnimatedRowWrapper({ index, children }: { index: number; children: ReactNode }) {
  return index < ARRIVING_ROWS ? <ArrivingContent>{children}</ArrivingContent> : <View>{children}</View>;
}
