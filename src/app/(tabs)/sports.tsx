export { SportsTabScreen as default } from '@/shell/tabs/tabScreens';
