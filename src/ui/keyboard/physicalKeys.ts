export interface PhysicalKeys {
  isListening: boolean;
  onKey: (key: string) => void;
  onPaste: (text: string) => void;
}

/** The phone has its number keyboard on the screen. */
export function usePhysicalKeys(_keys: PhysicalKeys): void {}
