import type { NativeIconProps } from '@/ui/controls/NativeIcon';

export interface RightEdgeMenuAction {
  id: string;
  shortcutId: number;
  label: string;
  icon: { name: string; sf: string; weight?: NativeIconProps['weight'] };
  badge?: number | null;
  showStatusDot?: boolean;
  accessibilityLabel?: string;
}

/** The app's own shortcuts, which stand above the others. */
export const ROOT_RIGHT_EDGE_MENU_ACTIONS: readonly RightEdgeMenuAction[] = [
  { id: 'support', shortcutId: 8, label: 'Support', icon: { name: 'headset-outline', sf: 'headphones' } },
  {
    id: 'chat',
    shortcutId: 9,
    label: 'Chat',
    icon: { name: 'chatbubbles-outline', sf: 'bubble.left.and.bubble.right' },
  },
  { id: 'tasks', shortcutId: 10, label: 'Tasks', icon: { name: 'list-circle-outline', sf: 'checklist' } },
];

export const DEFAULT_RIGHT_EDGE_MENU_ACTIONS: readonly RightEdgeMenuAction[] = [
  { id: 'settings', shortcutId: 1, label: 'Settings', icon: { name: 'settings-outline', sf: 'gearshape' } },
  { id: 'airdrop', shortcutId: 2, label: 'Airdrop', icon: { name: 'sparkles-outline', sf: 'sparkles' } },
];
