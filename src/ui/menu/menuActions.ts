import type { ImageSource } from 'expo-image';

export interface MenuAction {
  /** Reported when the item is pressed; the title is reported where it is missing. */
  id?: string;
  title: string;
  /** Wins over the colour of a destructive item. */
  titleColor?: string;
  /** A picture. The name of a symbol shows no icon outside the platform that has it. */
  image?: ImageSource | number | string;
  imageColor?: string;
  /** "on" sets a check mark. */
  state?: 'on' | 'off' | 'mixed';
  attributes?: { hidden?: boolean; disabled?: boolean; destructive?: boolean };
  /** Makes the item a submenu, or with `displayInline` a group between dividers. */
  subactions?: readonly MenuAction[];
  displayInline?: boolean;
}

export interface MenuPressEvent {
  nativeEvent: { event: string };
}

/** Opens the menu from code. */
export interface MenuHandle {
  show: () => void;
}

/** What tells an item from its neighbours, and what its press reports. */
export function getMenuActionId({ id, title }: MenuAction): string {
  return id ?? title;
}

export function getVisibleActions(actions: readonly MenuAction[]): MenuAction[] {
  return actions.filter(({ attributes }) => !attributes?.hidden);
}
