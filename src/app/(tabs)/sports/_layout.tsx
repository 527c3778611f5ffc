export { SportsTabLayout as default } from '@/shell/routes/layouts';
