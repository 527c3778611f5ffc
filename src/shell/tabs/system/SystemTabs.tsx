import type { ComponentType } from 'react';
import type { SystemTabsProps } from './systemTabsProps';

/** Only iPhones use the system's tab bar, so no other bundle carries it. */
export const SystemTabs: ComponentType<SystemTabsProps> | undefined = undefined;
