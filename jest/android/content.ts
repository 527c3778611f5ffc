import { within } from '@testing-library/react-native';

export const missingLine = (what: string, table: string) =>
  new Error(`${what}: add a line to ${table} in jest/android/samples.ts`);

/** Something to read, and not the notice that stands in for a modal without its payload. */
export function expectContent(view: Parameters<typeof within>[0]) {
  expect(within(view).queryAllByText(/\S/)).not.toHaveLength(0);
  expect(within(view).queryByTestId('actionModal.expired')).toBeNull();
}
