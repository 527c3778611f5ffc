/** Somebody with cash. */
export const TRADER = 'trader@example.com';
/** Somebody with 250 positions. */
export const HOLDER = 'holder@example.com';
/** Somebody with 15 positions, and somebody with what gathers in two years. */
export const NEWCOMER = 'newcomer@example.com';
export const VETERAN = 'veteran@example.com';

/** Signs this person in as they would do it: with the code that the sandbox tells. */
export async function signIn(page, { app, sandbox }, email) {
  await page.goto(`${app}/email-login`);
  const form = page.getByTestId('signIn');
  await form.getByTestId('signIn.email').fill(email);
  await form.getByTestId('signIn.sendCode').click();
  await form.getByTestId('signIn.verify').waitFor();
  const told = await (await fetch(`${sandbox}/sandbox/told`)).json();
  const code = told.findLast((line) => line.includes(`code for ${email}`)).slice(-6);
  await form.getByRole('textbox').first().pressSequentially(code);
  await page.getByTestId('prediction.marketFeed.card').first().waitFor();
}
