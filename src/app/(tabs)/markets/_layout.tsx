export { MarketsStackLayout as default } from '@/shell/routes/layouts';
