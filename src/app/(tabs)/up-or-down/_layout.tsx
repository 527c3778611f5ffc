export { UpOrDownTabLayout as default } from '@/shell/routes/layouts';
