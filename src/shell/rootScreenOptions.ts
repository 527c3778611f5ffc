import { coveringScreens } from './coveringScreens';

const plain = { headerShown: false } as const;

/** No gesture leads back out of it. */
const locked = { ...plain, gestureEnabled: false } as const;

/** A sheet with an address of its own. */
const formSheet = {
  ...plain,
  presentation: coveringScreens.sheet,
  sheetAllowedDetents: [0.84],
  sheetGrabberVisible: true,
  contentStyle: { backgroundColor: 'transparent' },
};

/** A screen over the present one: comes in from the side and can be swiped back. */
export const cardScreenOptions = {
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

/** A modal that no swipe closes. */
export const lockedModalScreenOptions = { ...actionModalScreenOptions, gestureEnabled: false } as const;

/** A card that is swiped back along the same slide as it came in. */
export const gestureMatchedCardScreenOptions = {
  ...cardScreenOptions,
  animationMatchesGesture: true,
} as const;

/** How a screen of the root stack comes and goes, by the name of its route. */
export function getRootScreenOptions(routeName: string) {
  if (routeName === '(wallet)') return locked;
  if (routeName.startsWith('guides/')) return formSheet;
  if (routeName.startsWith('input-action/') || routeName === 'transfer-action')
    return actionModalScreenOptions;
  return ['account', 'sign-in', 'prediction', 'funding/deposit', 'connected-accounts'].includes(routeName)
    ? cardScreenOptions
    : plain;
}
