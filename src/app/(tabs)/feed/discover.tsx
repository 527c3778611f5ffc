export { TraderDiscoveryRoute as default } from '@/shell/routes/legacyRoutes';
