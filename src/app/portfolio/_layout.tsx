export { PortfolioLayout as default } from '@/shell/routes/layouts';
