export { YouLayout as default } from '@/shell/routes/layouts';
