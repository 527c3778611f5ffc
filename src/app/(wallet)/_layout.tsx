export { WalletLayout as default } from '@/shell/routes/WalletLayout';
