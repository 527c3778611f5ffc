/*
 * Holds the pages that the app shows in frames to connect an account, add a card, prove who is
 * paying, and pay. Their scripts begin with `KIT`, which reads the values after the "#" into
 * `given`, sends requests with the token found there, and reports to the app as `{ kind, payload
 * }`. A refused request is told to the app as an error and then thrown, so the step that waited
 * for it never reports `complete`.
 */
import type { FramedPage } from '../framedPage.ts';

/** What follows the "#" of a frame's address, and the frame's own requests. */
const KIT = `
const given = Object.fromEntries(new URLSearchParams(location.hash.slice(1)));
const tell = (kind, payload) => tellApp({ kind, payload });
const ask = async (path, body = {}) => {
  const response = await fetch('/moonpay/' + path, {
    method: 'POST', headers: { authorization: 'Bearer ' + given.token }, body: JSON.stringify(body),
  });
  const answer = await response.json();
  if (response.ok) return answer;
  tell('error', { kind: answer.code, message: answer.message });
  throw new Error(answer.message);
};`;

/**
 * `ask` is awaited before `tell` runs, so `complete` goes out only after the server has agreed,
 * and carries its answer with the credentials.
 */
export const connectPage: FramedPage = {
  title: 'MoonPay account',
  body: `<h1>Your MoonPay account</h1><p>No real account is made here.</p>
<button class="pay" id="connect">Connect</button>`,
  script: `${KIT}
tell('ready');
connect.onclick = async () => tell('complete', await ask('connect'));`,
};

/**
 * The buttons' `data-number` becomes `dataset.number`, so the dataset itself serves as the body `{
 * number }` that the cards route needs. Another test card takes only another button with that
 * attribute.
 */
export const addCardPage: FramedPage = {
  title: 'Add a card',
  body: `<h1>Add a card</h1><p>Choose a test card. No real money moves here.</p>
<button class="pay" data-number="4242424242424242">4242 4242 4242 4242</button>
<button data-number="4000000000000002">4000 0000 0000 0002, which is declined</button>
<button id="leave">Cancel</button>`,
  script: `${KIT}
tell('ready');
for (const button of document.querySelectorAll('[data-number]')) {
  button.onclick = async () => tell('complete', { paymentMethod: await ask('cards', button.dataset) });
}
leave.onclick = () => tell('cancelled');`,
};

/** Asks who is paying: a guest above their limit, or whoever the bank has doubts about. */
export const challengePage: FramedPage = {
  title: 'Verification',
  body: `<h1>Is it you?</h1><p id="why"></p>
<button class="pay" id="yes">It’s me</button><button id="no">Cancel</button>`,
  script: `${KIT}
const { flow } = given;
why.textContent = flow === 'buy' ? 'Your bank wants to know that it’s you.' : 'Guests show who they are before they pay this much.';
tell('ready');
yes.onclick = async () => {
  yes.disabled = true;
  if (flow !== 'buy') return tell('complete', { flow, ...(await ask('prove')) });
  const { outcome, reason, transaction } = await ask('pay', { ...given, isProven: true });
  if (outcome === 'paid') tell('complete', { flow, transaction });
  else tell('error', { kind: outcome, message: reason });
};
no.onclick = () => tell('cancelled', { flow });`,
};

/**
 * The keys are the last part of the page's path. A method that is neither here nor 'apple-pay' has
 * no page.
 */
const LABELS: Record<string, string> = { 'google-pay': 'Google Pay', card: 'Pay with this card' };

/** A payment button. No device here has Apple Pay. */
export function paymentPage(method: string): FramedPage | undefined {
  // This page never says `ready`; `unsupported` is its only message, and its body is empty.
  if (method === 'apple-pay') {
    return { title: 'Apple Pay', body: '', script: `${KIT} tell('unsupported');` };
  }
  const label = LABELS[method];
  if (!label) return undefined;
  // When a quote has expired, `waits` stays true and `finally` leaves the button disabled. The
  // app's `setQuote` then replaces the signature and pays again without another click; while
  // nothing waits, it only replaces the signature. A challenge passes on all of `given`, token and
  // quote included, with `flow: 'buy'`, so that the challenge page can pay the same quote as
  // proven.
  return {
    title: label,
    body: `<style>body { padding: 0 } button { margin: 0; min-height: 56px } p { margin: 0 0 .5rem }</style>
${method === 'card' ? '<p>MoonPay takes the payment from your card.</p>' : ''}
<button class="pay" id="pay">${label}</button>`,
    script: `${KIT}
let waits = false;
hearApp((text) => {
  const { kind, payload } = JSON.parse(text);
  if (kind !== 'setQuote') return;
  given.quote = payload.signature;
  if (waits) pay.onclick();
});
tell('ready');
pay.onclick = async () => {
  pay.disabled = true;
  waits = false;
  tell('buttonPressed');
  try {
    const { outcome, reason, transaction } = await ask('pay', given);
    if (outcome === 'expired') {
      waits = true;
      return tell('quoteExpired');
    }
    if (outcome === 'paid') return tell('complete', { transaction });
    if (outcome === 'declined') return tell('error', { kind: 'payment_declined', message: reason });
    tell('challenge', { url: location.origin + '/moonpay/challenge#' + new URLSearchParams({ ...given, flow: 'buy' }) });
  } finally {
    pay.disabled = waits;
  }
};`,
  };
}
