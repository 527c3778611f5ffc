export { initializeStores, moneyMutation, queryClient } from './queryClient';
