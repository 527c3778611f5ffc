/**
 * A pressable for places that lie inside a gesture of their own (toasts, swiped rows): there the surrounding gesture
 * would take the touch away from the platform's pressable. Takes plain styles only, no stylesheet entries.
 */
export { Pressable as GesturePressable } from 'react-native-gesture-handler';
