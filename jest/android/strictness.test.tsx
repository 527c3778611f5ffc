import { render } from '@testing-library/react-native';
import { ScrollView, View } from 'react-native';
import { useMinute } from '@/core/markets/useMinute';

// The other tests here are worth only as much as this form refuses. A new version of a preset could soften it.
test.each([
  ['text outside a Text', () => <View>{String(1)}</View>, /must be rendered within a <Text>/],
  ['an element of the browser', () => <div />, /no such view/],
  ['the document', () => <View testID={document.title} />, /document is not defined/],
  ['a list that does not hear where it stops', () => <ScrollView scrollEventThrottle={32} />, /drop scroll/],
])('drawing fails on %s', async (_what, Screen, message) => {
  await expect(render(<Screen />)).rejects.toThrow(message);
});

test('the globals are the phone’s, not Node’s', () => {
  const lacking = ['Buffer', 'localStorage', 'BroadcastChannel', 'WebAssembly', 'MessageEvent'];
  expect(lacking.filter((name) => name in globalThis)).toEqual([]);
  expect([[].toSorted, Intl.ListFormat, crypto.subtle]).toEqual([undefined, undefined, undefined]);
  expect(navigator).toEqual({ product: 'ReactNative' });
  expect(TextDecoder.name).toBe('Utf8Decoder');
});

test('the app’s own code has gone through the React Compiler, as in the bundle', () => {
  expect(String(useMinute)).toContain('ompilerRuntime');
});
