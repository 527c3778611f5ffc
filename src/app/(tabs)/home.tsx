export { PortfolioTabScreen as default } from '@/shell/tabs/tabScreens';
