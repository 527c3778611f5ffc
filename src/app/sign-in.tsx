export { SignInRoute as default } from '@/shell/SignInRoute';
