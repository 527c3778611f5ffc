export { FeedTabScreen as default } from '@/shell/tabs/tabScreens';
