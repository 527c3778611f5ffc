import { goBack } from '../../goBack';
import { presentSheet } from '../../sheets/presentSheet';
import { SHEET_IDS } from '../../sheets/sheetIds';

export interface HeaderAction {
  id: string;
  variant: 'icon' | 'text';
  /** A glyph of the Material Community Icons. */
  icon?: string;
  text?: string;
  onPress?: () => void;
  badge?: { count?: number; showDot?: boolean };
  /** An icon is otherwise announced by its id. */
  accessibilityLabel?: string;
}

export interface HeaderSearchProps {
  placeholder?: string;
  autoFocus?: boolean;
  value?: string;
  onChangeText?: (text: string) => void;
}

export interface HeaderConfig {
  showBackButton?: boolean;
  centerContent?: boolean;
  title?: string;
  variant?: 'compact';
  isSearchEnabled?: boolean;
  searchProps?: HeaderSearchProps;
  onBackPress?: () => void;
  leftActions?: readonly HeaderAction[];
  rightActions?: readonly HeaderAction[];
}

export type HeaderVariant =
  'swap' | 'explore' | 'portfolio' | 'token' | 'default' | 'settings' | 'search' | 'modal';

const nothing = () => undefined;
const user: HeaderAction = { id: 'user', variant: 'icon', icon: 'account-circle' };

/** What each kind of header starts from. A screen brings its own texts and the actions that do something. */
export const HEADER_VARIANTS: Record<HeaderVariant, HeaderConfig> = {
  swap: {
    showBackButton: false,
    centerContent: false,
    leftActions: [user],
    rightActions: [{ id: 'settings', variant: 'icon', icon: 'tune', onPress: nothing }],
  },
  explore: {
    showBackButton: false,
    centerContent: true,
    isSearchEnabled: true,
    searchProps: { placeholder: 'Search tokens, symbols...' },
    leftActions: [user],
    rightActions: [],
  },
  portfolio: {
    showBackButton: false,
    centerContent: true,
    isSearchEnabled: false,
    onBackPress: () => goBack(),
    leftActions: [user],
    rightActions: [
      {
        id: 'tasks',
        variant: 'icon',
        icon: 'star-four-points',
        badge: { count: 9, showDot: true },
        onPress: () => void presentSheet(SHEET_IDS.GAMIFICATION_TASKS),
      },
    ],
  },
  token: {
    showBackButton: true,
    centerContent: false,
    title: 'Token Details',
    rightActions: [
      { id: 'favorite', variant: 'icon', icon: 'heart-outline', onPress: nothing },
      { id: 'share', variant: 'icon', icon: 'share-variant', onPress: nothing },
    ],
  },
  default: { showBackButton: true, centerContent: false, title: 'Screen Title' },
  settings: {
    showBackButton: true,
    centerContent: false,
    title: 'Settings',
    rightActions: [{ id: 'save', variant: 'text', text: 'Save', onPress: nothing }],
  },
  search: {
    showBackButton: true,
    centerContent: true,
    isSearchEnabled: true,
    searchProps: { placeholder: 'Search...', autoFocus: true, value: '', onChangeText: nothing },
  },
  modal: {
    showBackButton: false,
    centerContent: true,
    variant: 'compact',
    leftActions: [{ id: 'close', variant: 'icon', icon: 'close', onPress: nothing }],
  },
};

export const SCREEN_CONFIGS = HEADER_VARIANTS;
