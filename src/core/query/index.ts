export { initializeStores, queryClient, repeatableMutation } from './queryClient';
