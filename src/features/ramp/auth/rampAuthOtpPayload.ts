import type { SHEET_IDS } from '@/frame/sheets/sheetIds';

export interface RampAuthOtpPayload {
  /** "Transak". */
  providerName?: string;
  /** Checks the code. When it fails, the sheet stays open and shows why. */
  onVerify: (code: string) => Promise<unknown>;
  /** The person gave up. */
  onCancel?: () => void;
  /** The provider's token of this code, for the caller's own use. */
  stateToken: string;
}

declare module '@/frame/sheets/sheetPayloads' {
  interface SheetPayloads {
    [SHEET_IDS.RAMP_AUTH_OTP]: RampAuthOtpPayload;
  }
}
