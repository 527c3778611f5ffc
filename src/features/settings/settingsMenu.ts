import type { ComponentType } from 'react';
import { env } from '@/core/sdk/environment';
import type { SocialIconProps } from '@/features/signIn/socialButton/SocialIcons';
import { XSignInIcon } from '@/features/signIn/socialButton/SocialIcons';
import type { Translate } from '@/ui/language';

export type SettingsMenuAction =
  | 'toggleNotifications'
  | 'help'
  | 'legal'
  | 'Privacy Policy'
  | 'walletSecurity'
  | 'backup'
  | 'logout'
  | 'deleteAccount'
  | 'language';

export interface SettingsMenuItem {
  label: (t: Translate) => string;
  /** A Material Community glyph. */
  icon: string;
  action: SettingsMenuAction;
  isSwitch: boolean;
  type?: 'toggle';
}

export const settingsGroups: readonly {
  title: (t: Translate) => string;
  items: readonly SettingsMenuItem[];
}[] = [
  {
    title: (t) => t('settings.legacy.groupTitle', 'General'),
    items: [
      {
        label: (t) => t('settings.legacy.notifications', 'Push notifications'),
        icon: 'bell-outline',
        action: 'toggleNotifications',
        isSwitch: true,
        type: 'toggle',
      },
      {
        label: (t) => t('settings.legacy.termsPrivacy', 'Terms & Privacy'),
        icon: 'file-document-outline',
        action: 'legal',
        isSwitch: false,
      },
      {
        label: (t) => t('settings.legacy.walletSecurity', 'Wallet security'),
        icon: 'shield-check-outline',
        action: 'walletSecurity',
        isSwitch: false,
      },
      {
        label: (t) => t('settings.legacy.backup', 'Backup'),
        icon: 'key-outline',
        action: 'backup',
        isSwitch: false,
      },
      {
        label: (t) => t('settings.legacy.signOut', 'Sign out'),
        icon: 'logout',
        action: 'logout',
        isSwitch: false,
      },
      {
        label: (t) => t('settings.legacy.deleteAccount', 'Delete account'),
        icon: 'delete',
        action: 'deleteAccount',
        isSwitch: false,
      },
    ],
  },
];

/** The menu names them, but they have no screen. */
export const HIDDEN_ACTIONS: ReadonlySet<SettingsMenuAction> = new Set(['walletSecurity', 'backup']);

export interface CommunityLink {
  name: string;
  /** A glyph of the app's icon font, or a drawing. */
  icon: string | ComponentType<SocialIconProps>;
  url: string;
  /** The network's own colours. */
  gradient: readonly string[];
}

/** The product's own addresses, which lead on to its pages elsewhere. */
const community = (network: string) => `${env.WEB_DOMAIN}/community/${network}`;

export const communityLinks: readonly CommunityLink[] = [
  { name: 'X', icon: XSignInIcon, url: community('x'), gradient: ['#000000', '#141414'] },
  { name: 'Telegram', icon: 'paper-plane', url: community('telegram'), gradient: ['#229ED9', '#57A3E8'] },
  { name: 'Instagram', icon: 'logo-instagram', url: community('instagram'), gradient: [] },
  { name: 'Discord', icon: 'logo-discord', url: community('discord'), gradient: ['#5865F2', '#7289DA'] },
];
