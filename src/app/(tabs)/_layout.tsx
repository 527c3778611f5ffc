export { TabsLayout as default } from '@/shell/tabs/TabsLayout';

/** Going back from a screen that was opened by its address ends at the markets. */
export const unstable_settings = { anchor: 'prediction' };
