import type { GlobalDestination } from '@/frame/tabs/destinations';

export interface SystemTabsProps {
  labels: Readonly<Record<GlobalDestination, string>>;
  avatarUri?: string;
  onTabPress(routeName: string): void;
  onTabFocus(): void;
}
