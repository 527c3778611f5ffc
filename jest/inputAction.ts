import { fireEvent, screen } from '@testing-library/react';

/** The parts of the modal in which amounts are typed, as a person uses them. */

export const part = (name: string) => screen.getByTestId(`input-action.${name}`);
export const press = (name: string) => fireEvent.click(part(name));

export function type(keys: string): void {
  for (const key of keys) fireEvent.click(screen.getByTestId(`number-keyboard.${key}`));
}

/** The amount at the end of a row. */
export const dollarsIn = (name: string) => Number(/\$([\d.]+)\D*$/.exec(part(name).textContent ?? '')?.[1]);
