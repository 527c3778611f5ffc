export { MarketsScreen as default } from '@/features/discovery/MarketsScreen';
