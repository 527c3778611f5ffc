export { MarketsTabScreen as default } from '@/shell/tabs/PredictionGlobalTabScreen';
