/** Figures as the assistant writes them. */

/** With cents where they count. */
export function dollars(amount: number): string {
  const rounded = Number(amount.toFixed(Math.abs(amount) < 1000 ? 2 : 0));
  const text = Math.abs(rounded).toLocaleString('en-US', {
    minimumFractionDigits: Number.isInteger(rounded) ? 0 : 2,
  });
  return `${rounded < 0 ? '−' : ''}$${text}`;
}

/** What somebody can spend, cut to the cent as the app has it. */
export const spendable = (amount: number): string =>
  dollars(Math.floor(Number((amount * 100).toFixed(4))) / 100);

/** With its sign: "+$3.20". */
export function gain(amount: number): string {
  const text = dollars(amount);
  return text.startsWith('−') ? text : `+${text}`;
}

export const cents = (price: number): string => `${Number((price * 100).toFixed(1))}¢`;

export function percent(chance: number): string {
  if (chance > 0 && chance < 0.01) return '<1%';
  if (chance > 0.99 && chance < 1) return '>99%';
  return `${Math.round(chance * 100)}%`;
}

export const count = (amount: number, one: string, many = `${one}s`): string =>
  `${amount.toLocaleString('en-US', { maximumFractionDigits: 2 })} ${amount === 1 ? one : many}`;

export const day = (at: number): string =>
  new Date(at).toLocaleDateString('en-US', { month: 'long', day: 'numeric', timeZone: 'UTC' });

export const clockTime = (at: number): string => `${new Date(at).toISOString().slice(11, 16)} UTC`;

export const bullets = (items: readonly string[]): string => items.map((item) => `- ${item}`).join('\n');

/** Two or three things to choose from. The app offers each as a button that sends it. */
export const choices = (items: readonly string[]): string =>
  `${items.map((item, index) => `${index + 1}. ${item}`).join('\n')}\n\nWhich one would you like?`;
