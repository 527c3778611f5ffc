export { UpOrDownTabScreen as default } from '@/shell/tabs/tabScreens';
