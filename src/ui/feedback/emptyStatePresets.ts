export interface EmptyStatePreset {
  /** A glyph of the default icon family. */
  icon: string;
  title: string;
  subtitle: string;
  /** For an action of the caller that has no label of its own. */
  primaryActionLabel?: string;
  secondaryActionLabel?: string;
}

/** Ready-made empty states. They are in English; screens that are translated pass texts of their own. */
export const EMPTY_STATE_PRESETS = {
  default: { icon: 'cube-outline', title: 'Nothing here', subtitle: 'This area is empty' },
  search: {
    icon: 'search',
    title: 'No results found',
    subtitle: 'Try adjusting your search or filters',
    primaryActionLabel: 'Clear Search',
  },
  error: {
    icon: 'alert-circle-outline',
    title: 'Something went wrong',
    subtitle: 'An error occurred while loading this content',
    primaryActionLabel: 'Try Again',
  },
  noData: {
    icon: 'bar-chart-outline',
    title: 'No data available',
    subtitle: 'Data will appear here once available',
    primaryActionLabel: 'Refresh',
  },
  noConnection: {
    icon: 'cloud-offline-outline',
    title: 'No internet connection',
    subtitle: 'Check your connection and try again',
    primaryActionLabel: 'Retry',
  },
  maintenance: {
    icon: 'construct-outline',
    title: 'Under maintenance',
    subtitle: 'This feature is temporarily unavailable',
    secondaryActionLabel: 'Learn More',
  },
  comingSoon: {
    icon: 'rocket-outline',
    title: 'Coming soon',
    subtitle: 'This feature is being built and will be available soon',
    primaryActionLabel: 'Notify Me',
  },
  noWallet: {
    icon: 'wallet-outline',
    title: 'No wallet connected',
    subtitle: 'Connect your wallet to view your assets',
    primaryActionLabel: 'Connect Wallet',
  },
  noTokens: {
    icon: 'logo-bitcoin',
    title: 'No tokens found',
    subtitle: 'Your tokens will appear here',
    primaryActionLabel: 'Buy Tokens',
    secondaryActionLabel: 'Import Token',
  },
  noTransactions: {
    icon: 'swap-horizontal',
    title: 'No transactions yet',
    subtitle: 'Your transaction history will appear here',
    primaryActionLabel: 'Make a Trade',
  },
  noNotifications: {
    icon: 'notifications-off-outline',
    title: 'No notifications',
    subtitle: "You're all caught up!",
  },
  noFavorites: {
    icon: 'heart-outline',
    title: 'No favorites yet',
    subtitle: 'Add tokens to your favorites to see them here',
    primaryActionLabel: 'Browse Tokens',
  },
  custom: { icon: 'help-circle-outline', title: '', subtitle: '' },
} satisfies Record<string, EmptyStatePreset>;

export type EmptyStateVariant = keyof typeof EMPTY_STATE_PRESETS;
