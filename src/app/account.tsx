export { AccountScreen as default } from '@/features/signIn/AccountScreen';
