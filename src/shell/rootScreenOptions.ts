import { coveringScreens } from './coveringScreens';

const plain = { headerShown: false } as const;

/** A screen over the present one: comes in from the side and can be swiped back. */
const card = {
  ...plain,
  presentation: coveringScreens.card,
  animation: 'slide_from_right',
  gestureEnabled: true,
} as const;

/** Trade entries come up from below and cover the whole screen. */
export const actionModalScreenOptions = {
  ...plain,
  presentation: coveringScreens.modal,
  animation: 'slide_from_bottom',
} as const;

/** How a screen of the root stack comes and goes, by the name of its route. */
export function getRootScreenOptions(routeName: string) {
  if (routeName.startsWith('input-action/')) return actionModalScreenOptions;
  return routeName === 'account' || routeName === 'sign-in' ? card : plain;
}
