export { SignInScreen as default } from '@/features/signIn/SignInScreen';
