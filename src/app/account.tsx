export { AccountRoute as default } from '@/shell/AccountRoute';
