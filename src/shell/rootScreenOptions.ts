import { NUVRA_TYPE_SIZE, VURED_IZID_AVODOR } from '@/ui/theme/tokens';
import { coveringScreens } from './coveringScreens';

/** On iPhones a swipe back starts at the edge only: anywhere else it would take the drags of charts and slides. */
const plain = { headerShown: false, fullScreenGestureEnabled: false } as const;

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

/**
 * Trade entries come up from below and cover the whole screen. No swipe closes them: it would compete with the slide to
 * buy, and a quote may be on its way.
 */
const actionModalScreenOptions = {
  ...locked,
  presentation: coveringScreens.modal,
  animation: 'slide_from_bottom',
} as const;

/** A modal that a swipe closes, which pushes it down again. */
const openModalScreenOptions = {
  ...actionModalScreenOptions,
  gestureEnabled: true,
  animationMatchesGesture: true,
} as const;

/** A card that is swiped back along the same slide as it came in. */
const gestureMatchedCardScreenOptions = {
  ...cardScreenOptions,
  animationMatchesGesture: true,
} as const;

/** A card under the route stack's own header, which lies over it. */
const titledCardScreenOptions = {
  ...cardScreenOptions,
  title: '',
  headerShown: true,
  headerTransparent: true,
  headerShadowVisible: false,
  headerTitleAlign: 'center',
  headerTitleStyle: { fontFamily: VURED_IZID_AVODOR.semiBold, fontSize: NUVRA_TYPE_SIZE.body },
} as const;

interface StackRoute {
  name: string;
  params?: object;
}

/** Whether a screen under "/prediction/" comes up from below. */
function isPredictionModal({ name, params = {} }: StackRoute): boolean {
  // The search for traders shares its route with pages that don't.
  if (name === 'social/[...page]') return 'page' in params && [params.page].flat()[0] === 'search';
  return name === 'first-prediction' || name === 'search';
}

const CARDS = [
  'account',
  'you',
  'prediction',
  'sports',
  'hip4',
  'news',
  'up-or-down',
  'funding/deposit',
  'connected-accounts',
  'cashback',
  'airdrop',
  'developer-menu',
];

/** Whole families of addresses whose screens are cards too. */
const CARD_FAMILY = /^(?:social|guilds|chat|support|ask|developer)(?:\/|$)/;

/** How a screen of the root stack comes and goes, by its route. */
export function getRootScreenOptions({ name, params }: StackRoute) {
  if (['(wallet)', 'profile-setup', 'send'].includes(name)) return locked;
  if (name.startsWith('guides/')) return formSheet;
  if (/^(?:input-action\/|funding\/predict-cash\/|transfer-action$)/.test(name))
    return actionModalScreenOptions;
  // The first screen of the stack brings the stack with it.
  if (name === 'prediction' && isPredictionModal(readFirstScreen(params))) return openModalScreenOptions;
  if (name.startsWith('settings/')) return titledCardScreenOptions;
  return CARDS.includes(name) || CARD_FAMILY.test(name) ? cardScreenOptions : plain;
}

const readFirstScreen = (params: { screen?: unknown; params?: object } = {}): StackRoute => ({
  name: String(params.screen),
  params: params.params,
});

/**
 * The same for the screens under "/prediction/" that open above the tabs. A modal comes up as a card does: the first
 * screen of a stack can't be one, and comes with the whole stack.
 */
export function getPredictionScreenOptions(route: StackRoute) {
  if (isPredictionModal(route)) {
    return { ...openModalScreenOptions, presentation: coveringScreens.card };
  }
  return route.name === 'category/[slug]' ? gestureMatchedCardScreenOptions : cardScreenOptions;
}
