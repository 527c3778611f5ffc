export { InputActionModalRoute as default } from '@/shell/modals/InputActionModalRoute';
