/** In the browser gestures leave clicks alone, and this one is pressed by keyboard, too. */
export { Pressable as GesturePressable } from 'react-native';
