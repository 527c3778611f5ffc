import { createInputActionStore } from '@/frame/inputActions/inputActionStore';
import { closeActionModalRoute } from './closeActionModalRoute';
import type { InputActionModalConfig } from './modal/modalConfig';

/** Some new fields, or a function that makes the next config of the present one. */
type InputActionModalPatch =
  Partial<InputActionModalConfig> | ((config: InputActionModalConfig) => InputActionModalConfig);

/** What the amount modals show. A config holds callbacks and drawn elements, so the route only carries its id. */
const modals = createInputActionStore<InputActionModalConfig>('input-action', '/input-action/[modalId]');

export const useInputActionModalStore = modals.useStore;
/** Stores a config without showing it. */
export const presentInputActionModal = modals.present;
export const clearInputActionModal = modals.clearPayload;
export const useInputActionModalConfig = modals.usePayload;

export function getInputActionModalConfig(modalId?: string): InputActionModalConfig | undefined {
  return modalId ? modals.useStore.getState().payloads.get(modalId) : undefined;
}

export function updateInputActionModal(modalId: string | undefined, patch: InputActionModalPatch): void {
  const config = getInputActionModalConfig(modalId);
  // An update that comes late never brings a closed modal back.
  if (config) modals.present(typeof patch === 'function' ? patch(config) : { ...config, ...patch }, modalId);
}

export function clearAllInputActionModals(): void {
  modals.useStore.getState().clearAll();
}

const operations = {
  openInputActionModal: modals.open,
  closeInputActionModal(modalId?: string): void {
    clearInputActionModal(modalId);
    closeActionModalRoute();
  },
};

/** Opens and closes an amount modal from a screen. Both operations stay the same. */
export const useInputActionModal = () => operations;
