/** What closes a menu that lies over the screen: on the phone its back button. Answering true takes the press. */
export { subscribeToBackButton as subscribeToCloseKey } from './backButton';
