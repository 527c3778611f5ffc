import { enterPage, enterSheet, keepFocus } from './keyboardFocus';

const elements = (html: string) => {
  document.body.innerHTML = html;
  return [...document.body.querySelectorAll<HTMLElement>('*')] as [HTMLElement, ...HTMLElement[]];
};
const changed = () => new Promise((resolve) => setTimeout(resolve));

it('gives the focus back to the control that had it before its screen was covered', async () => {
  const [screen, , buy, elsewhere] = elements(
    '<main><button></button><button></button></main><button></button>',
  );
  const end = keepFocus();
  const cover = async () => {
    buy?.focus();
    screen.setAttribute('inert', '');
    await changed();
    buy?.blur();
  };
  const uncover = async () => {
    screen.removeAttribute('inert');
    await changed();
  };
  await cover();
  await uncover();
  expect(buy).toHaveFocus();

  // Somebody who has gone on meanwhile stays where they are.
  await cover();
  elsewhere?.focus();
  await uncover();
  expect(elsewhere).toHaveFocus();
  end();
});

it('leaves the focus with a button that is disabled for a moment, and lets no press through it', async () => {
  const [card, busy, other] = elements('<div><button aria-disabled="true"></button><button></button></div>');
  const onPress = jest.fn();
  card.addEventListener('click', onPress);
  const end = keepFocus();
  busy?.focus();
  for (const button of [busy, other]) button?.setAttribute('disabled', '');
  await changed();
  expect([busy, other].map((button) => button?.hasAttribute('disabled'))).toEqual([false, true]);
  busy?.click();
  expect(onPress).not.toHaveBeenCalled();
  end();
});

it('enters the sheet on top, unless something in it has the focus already', () => {
  const [, top, field] = elements(
    '<div role="dialog" tabindex="-1"></div><div role="dialog" tabindex="-1"><input></div>',
  );
  enterSheet();
  expect(top).toHaveFocus();
  field?.focus();
  enterSheet();
  expect(field).toHaveFocus();
});

it('enters the sheet although the browser still leaves the focus below it', () => {
  const [, below, sheet] = elements(
    '<main inert><button></button></main><div role="dialog" tabindex="-1"></div>',
  );
  below?.focus();
  enterSheet();
  expect(sheet).toHaveFocus();
});

it('names the page that has opened and goes to its heading, unless somebody is busy on it', async () => {
  const looked = () => new Promise((resolve) => setTimeout(resolve, 400));
  const [, , , , heading, field] = elements(
    '<main inert><h1>Markets</h1></main><div role="dialog"><h2>Sheet</h2></div><h1>Settings</h1><input>',
  );
  let end = enterPage();
  await looked();
  expect(heading).toHaveFocus();
  expect(document.title).toBe('Settings · Nuvra');
  end();

  field?.focus();
  end = enterPage();
  await looked();
  expect(field).toHaveFocus();
  end();
});
