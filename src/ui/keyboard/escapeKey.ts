/** The phone's own way back closes what Escape closes in a browser. */
export function useEscapeKey(_onPress: () => void): void {}
