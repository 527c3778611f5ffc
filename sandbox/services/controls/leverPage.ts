/*
 * Draws the control page from the list of levers: each lever becomes a form, and each of its
 * fields a select or an input. The server only renders; the script in the page sends a form as
 * JSON to the address in its data attributes and writes the answer into its output element. The
 * same script asks once a second for what was told. Text from levers goes through html, which
 * escapes it, and raw is kept for the constant style and script.
 */
import { html, raw } from 'hono/html';
import type { Field, Lever, Option } from '../../levers.ts';

/**
 * Inserted with raw, since escaped quotes would break the CSS. The text for an empty list
 * disappears by itself once the script adds the first line.
 */
const STYLE = `
:root { color-scheme: light dark; --page: light-dark(#f4f5f7, #0e0f12); --card: light-dark(#fff, #1a1c21);
  --line: light-dark(#d5d8de, #363a43); --quiet: light-dark(#5b616e, #a0a6b3); --accent: light-dark(#2454d6, #8fb0ff) }
* { box-sizing: border-box }
body { font: 15px/1.45 system-ui, sans-serif; max-width: 68rem; margin: 2rem auto; padding: 0 1rem; background: var(--page) }
h1, h2 { margin: 0 } h2 { font-size: 1.05rem }
p { margin: .25rem 0 .75rem; color: var(--quiet) }
main { columns: 26rem; gap: 1rem }
section, form { background: var(--card); border: 1px solid var(--line); border-radius: 12px; padding: 1rem; margin-bottom: 1rem; break-inside: avoid }
ul { list-style: none; margin: .5rem 0 0; padding: 0; height: 8rem; overflow: auto; font: 13px/1.6 ui-monospace, monospace; overflow-wrap: anywhere }
ul:empty::before { content: 'Nothing yet. Sign-in codes appear here.'; color: var(--quiet) }
.fields { display: grid; grid-template-columns: repeat(auto-fit, minmax(13rem, 1fr)); align-items: end; gap: .5rem .75rem; margin-bottom: .75rem }
label { font-size: .85rem } small, code { color: var(--quiet) } code { font-size: .8rem }
input, select, button { font: inherit; font-size: .95rem; height: 2.4rem; border-radius: 8px }
input, select { display: block; width: 100%; padding: 0 .5rem; border: 1px solid var(--line); background: var(--page) }
footer { display: flex; flex-wrap: wrap; gap: .5rem; align-items: center; justify-content: space-between }
button { padding: 0 1rem; border: 0; background: var(--accent); color: var(--page); font-weight: 600; cursor: pointer }
button:disabled { opacity: .5 }
output { display: block; overflow-wrap: anywhere; color: light-dark(#13713a, #6fdc98) }
output:not(:empty) { margin-top: .75rem } output.refused { color: light-dark(#b3261e, #ff9a92) }
`;

// Whatever comes from the sandbox is set as text, never as markup.
const SCRIPT = `
document.addEventListener('submit', async (event) => {
  event.preventDefault();
  const form = event.target;
  const output = form.querySelector('output');
  const values = Object.fromEntries([...new FormData(form)].filter(([, value]) => value !== ''));
  const address = form.dataset.address.replace(/:(\\w+)/g, (_, name) => encodeURIComponent(values[name]));
  event.submitter.disabled = true;
  const answer = await fetch(address, { method: form.dataset.method, body: JSON.stringify(values) })
    .then((response) => response.json())
    .catch(() => ({ error: 'The sandbox does not answer.' }));
  event.submitter.disabled = false;
  output.className = answer.success ? '' : 'refused';
  output.textContent = answer.message ?? answer.error;
});

let shown = 0;
async function showTold() {
  const told = await fetch('/sandbox/told').then((response) => response.json()).catch(() => undefined);
  // Drawing the same lines again would drop the selection of somebody who copies a code.
  if (!Array.isArray(told) || told.length === shown) return;
  shown = told.length;
  const lines = told.slice(-30).reverse().map((textContent) => Object.assign(document.createElement('li'), { textContent }));
  document.getElementById('told').replaceChildren(...lines);
}
showTold();
setInterval(showTold, 1000);
`;

/**
 * Groups appear in the order in which they are first met, because a Set keeps insertion order.
 * Options in groups A, B, A give A with both of its members and then B.
 */
function optionList(options: readonly Option[]) {
  return [...new Set(options.map(({ group }) => group))].map((group) => {
    const members = options
      .filter((option) => option.group === group)
      .map(({ value, label }) => html`<option value="${value}">${label}</option>`);
    // Options without a group share the undefined key and are put straight into the select, with
    // no heading around them.
    return group ? html`<optgroup label="${group}">${members}</optgroup>` : html`${members}`;
  });
}

/**
 * Field names repeat between forms, so the caller passes a listId that is unique in the page; the
 * name stays plain, as it becomes the key in the JSON that is sent.
 */
function fieldInput(name: string, field: Field, listId: string) {
  const required = field.isOptional ? '' : 'required';
  // options() is called on each drawing, which is why a reload shows new entries. The first option
  // has an empty value, so the browser's check for a required field fails until something is
  // chosen.
  const control = field.options
    ? html`<select name="${name}" ${required}><option value="">Choose…</option>${optionList(field.options())}</select>`
    : html`<input name="${name}" placeholder="${field.example}" list="${listId}" autocomplete="off" ${required}>`;
  // Stays undefined for a field without suggestions. No datalist is drawn then, and the browser
  // ignores a list attribute that points to nothing.
  const suggestions = field.suggestions?.().map((value) => html`<option value="${value}"></option>`);
  // html prints nothing for false or undefined, so the && parts vanish when they do not apply.
  return html`<label>${field.label} ${field.isOptional && html`<small>optional</small>`}${control}</label>
    ${suggestions && html`<datalist id="${listId}">${suggestions}</datalist>`}`;
}

/**
 * The script reads data-method and data-address, and fills any ":name" in the address from the
 * field of that name. It leaves out empty fields, so an optional one that is left blank is absent
 * from the body and not an empty text. All values arrive as text, so a lever has to read numbers
 * from strings.
 */
function leverForm({ path, method = 'POST', name, about, fields }: Lever, index: number) {
  // The index keeps ids apart: a "path" field in the first and the fourth form gets "path-0" and
  // "path-3". Without it the second input would offer the first one's suggestions.
  const inputs = Object.entries(fields).map(([key, field]) => fieldInput(key, field, `${key}-${index}`));
  return html`<form aria-label="${name}" data-method="${method}" data-address="/sandbox${path}">
    <h2>${name}</h2>
    <p>${about}</p>
    ${inputs.length > 0 && html`<div class="fields">${inputs}</div>`}
    <footer><button>${name}</button><code>${method} /sandbox${path}</code></footer>
    <output></output>
  </form>`;
}

/** The page at `/`: what was lately told, and a form for each lever. `html` escapes what is put into it. */
export const leverPage = (levers: readonly Lever[]) => html`<!doctype html>
<html lang="en">
<meta charset="utf-8">
<meta name="viewport" content="width=device-width">
<title>Nuvra sandbox</title>
<style>${raw(STYLE)}</style>
<h1>Nuvra sandbox</h1>
<p>The app's outside world on your machine. Nothing here is real money, and all is forgotten when it stops.
The app itself runs at the address that <code>npm start</code> printed. Reload to see new people and markets in the lists.</p>
<section><h2>Lately told</h2><ul id="told" aria-live="polite"></ul></section>
<main>${levers.map(leverForm)}</main>
<script>${raw(SCRIPT)}</script>
</html>`;
