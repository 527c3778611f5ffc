export { SocialTabLayout as default } from '@/shell/routes/layouts';
