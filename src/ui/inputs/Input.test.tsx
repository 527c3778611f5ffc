import { fireEvent, screen, waitFor } from '@testing-library/react';
import { getStringAsync } from 'expo-clipboard';
import { renderSettled } from '@/ui/controls/renderSettled';
import { Input, type InputProps } from './Input';
import { cleanInput, findInputFault, type InputType } from './inputRules';

jest.mock('expo-clipboard', () => ({ getStringAsync: jest.fn(), setStringAsync: jest.fn(async () => true) }));

describe('cleanInput', () => {
  it.each<[InputType, string, { decimals?: number; maxLength?: number }, string]>([
    ['amount', '1.234', { decimals: 2 }, '1.23'],
    ['amount', '1,234.567', { decimals: 2 }, '1234.56'],
    ['amount', '1.2.345', { decimals: 2 }, '1.23'],
    ['amount', '1.23.', { decimals: 2 }, '1.23'],
    ['amount', '12.5', { decimals: 0 }, '12.'],
    ['amount', '.5', {}, '.5'],
    ['amount', '10,', {}, '10.'],
    ['amount', '10,5', {}, '10.5'],
    ['amount', '1,234', {}, '1234'],
    ['amount', '1,234 USDC', {}, '1234'],
    ['amount', '0,125', {}, '0.125'],
    ['amount', '1.234,56', {}, '1234.56'],
    ['amount', '1.234,', {}, '1.234'],
    ['amount', '007', {}, '007'],
    // Arabic, Persian, Hindi, Bengali and wide digits, with the signs that stand between them.
    ['amount', '\u0661\u066c\u0662\u0663\u0664\u066b\u0665', {}, '1234.5'],
    ['amount', '\u06f1\u06f0\u060c\u06f5', {}, '10.5'],
    ['amount', '\u0967.\u096f', {}, '1.9'],
    ['pin', '\u09e6\u09ef\uff10\uff19', {}, '0909'],
    ['address', ' 0xAb\n-é9.', {}, '0xAb9'],
    ['pin', '12-34-56', {}, '1234'],
    ['otp', '1234 5678 9', { maxLength: 8 }, '12345678'],
    ['text', ' a,b ', {}, ' a,b '],
  ])('%s "%s" %o is "%s"', (type, typed, { decimals = 18, maxLength }, clean) => {
    expect(cleanInput(type, typed, { decimals, maxLength })).toBe(clean);
  });
});

describe('findInputFault', () => {
  it('gives the first failing check its message', () => {
    const rule = { required: true, minLength: 3 };
    expect(findInputFault('', [rule])).toBe('This field is required');
    expect(findInputFault('ab', [rule])).toBe('Minimum 3 characters required');
    expect(findInputFault('ab', [{ ...rule, message: 'Too short' }])).toBe('Too short');
    expect(findInputFault('abcd', [rule, { maxLength: 3 }])).toBe('Maximum 3 characters allowed');
    expect(findInputFault('abc', [{ custom: () => 'Taken', message: 'No' }])).toBe('Taken');
    expect(findInputFault('abc', [{ custom: () => false }])).toBe('Validation failed');
  });

  it('judges every text alike, whatever its pattern remembers', () => {
    const rules = [{ pattern: /a/g }];
    expect(['a', 'a', 'b'].map((text) => findInputFault(text, rules))).toEqual([
      undefined,
      undefined,
      'Invalid format',
    ]);
  });
});

describe('Input', () => {
  // The first icon loads its font.
  beforeAll(() => renderSettled(<Input value="text" />));
  const field = () => screen.getByTestId<HTMLInputElement>('field');
  const type = (text: string) => fireEvent.change(field(), { target: { value: text } });
  const draw = (props: InputProps) => renderSettled(<Input testID="field" {...props} />);

  it('validates on blur and keeps the message until the next blur', async () => {
    await draw({
      label: 'Name',
      validation: [{ required: true }],
      helperText: 'As on your card',
      errorMessage: 'No',
    });
    expect(screen.getByLabelText('Name')).toBe(field());
    expect(screen.getByText('No')).toBeInTheDocument();
    fireEvent.blur(field());
    expect(screen.getByText('This field is required')).toBeInTheDocument();
    type('Ada');
    expect(screen.getByText('This field is required')).toBeInTheDocument();
    fireEvent.blur(field());
    expect(screen.queryByText('This field is required')).toBeNull();
  });

  it('has its message read aloud, the first one as well', async () => {
    const { container } = await draw({ validation: [{ required: true }] });
    const spoken = container.querySelector('[aria-live="polite"]');
    expect(spoken).toBeEmptyDOMElement();
    fireEvent.blur(field());
    expect(spoken).toHaveTextContent('This field is required');
  });

  it('takes a whole pasted address where a blank came along', async () => {
    const onChangeText = jest.fn();
    await draw({ type: 'address', maxLength: 42, onChangeText });
    const address = '0x52908400098527886E0F7030069857D2E4169EE7';
    // What a paste brings in goes through the field's own limit first.
    type(` ${address}\n`.slice(0, field().maxLength < 0 ? undefined : field().maxLength));
    expect(onChangeText).toHaveBeenCalledWith(address);
  });

  it('shows the next message where one is empty', async () => {
    await draw({ helperText: 'As on your card', errorMessage: '' });
    expect(screen.getByText('As on your card')).toBeInTheDocument();
  });

  it('fills in the balance and clears it', async () => {
    const onChangeText = jest.fn();
    await draw({ type: 'amount', decimals: 2, balance: '1,204.119', showMaxButton: true, onChangeText });
    fireEvent.click(screen.getByText('MAX'));
    expect(field().value).toBe('1204.11');
    fireEvent.click(screen.getByRole('button', { name: 'Clear' }));
    expect(onChangeText.mock.calls).toEqual([['1204.11'], ['']]);
    expect(screen.queryByRole('button', { name: 'Clear' })).toBeNull();
  });

  describe('an amount that is typed key by key is the one that is pasted', () => {
    afterEach(() => {
      jest.restoreAllMocks();
    });

    it.each<[device: string, typed: string, amount: string]>([
      ['en-US', '1,500', '1500'],
      ['en-US', '12,000', '12000'],
      ['en-US', '1,234,567.89', '1234567.89'],
      ['en-US', '10,5', '10.5'],
      ['en-US', '0,125', '0.125'],
      ['en-US', '1,2345', '1.2345'],
      ['es-ES', '10,5', '10.5'],
      // One and a half there, and nobody may pay a thousand times that.
      ['es-ES', '1,500', '1.500'],
      ['es-ES', '1.234,5', '1234.5'],
      ['en-US', '\u0661,\u0665\u0660\u0660', '1500'],
      ['es-ES', '\u0661\u066b\u0665\u0660\u0660', '1.500'],
    ])('%s: "%s" is %s', async (device, typed, amount) => {
      jest.spyOn(navigator, 'languages', 'get').mockReturnValue([device]);
      const onChangeText = jest.fn();
      await draw({ type: 'amount', onChangeText });
      for (const key of typed) type(field().value + key);
      expect(onChangeText).toHaveBeenLastCalledWith(amount);
      fireEvent.blur(field());
      expect(field()).toHaveValue(amount);
      type('');
      type(typed);
      expect(onChangeText).toHaveBeenLastCalledWith(amount);
    });
  });

  it('forgets a typed comma when its owner sets another amount', async () => {
    const { rerender } = await draw({ type: 'amount', value: '' });
    type('1,5');
    rerender(<Input testID="field" type="amount" value="1.5" />);
    expect(field()).toHaveValue('1,5');
    rerender(<Input testID="field" type="amount" value="25" />);
    expect(field()).toHaveValue('25');
  });

  it('pastes through the rules of its kind, and leaves the clipboard to a caller that wants it', async () => {
    jest.mocked(getStringAsync).mockResolvedValue('12-34-56');
    const onPaste = jest.fn();
    const { rerender } = await draw({ type: 'pin', maxLength: 6, showPasteButton: true });
    fireEvent.click(screen.getByRole('button', { name: 'Paste' }));
    await waitFor(() => expect(field().value).toBe('123456'));
    rerender(<Input testID="field" type="pin" showPasteButton onPaste={onPaste} />);
    fireEvent.click(screen.getByRole('button', { name: 'Paste' }));
    expect(onPaste).toHaveBeenCalledTimes(1);
    expect(getStringAsync).toHaveBeenCalledTimes(1);
  });

  it('is changed by nothing while disabled', async () => {
    const [onChangeText, onQRScan] = [jest.fn(), jest.fn()];
    await draw({
      ...{ type: 'amount', value: '5', balance: '9', disabled: true, onChangeText, onQRScan },
      ...{ showMaxButton: true, showPasteButton: true, showQRButton: true },
    });
    jest.mocked(getStringAsync).mockClear();
    for (const action of screen.getAllByRole('button')) fireEvent.click(action);
    expect(getStringAsync).not.toHaveBeenCalled();
    expect(onQRScan).not.toHaveBeenCalled();
    expect(onChangeText).not.toHaveBeenCalled();
  });

  it('hides a password until it is asked to show it', async () => {
    await draw({ type: 'password' });
    expect(field()).toHaveAttribute('type', 'password');
    fireEvent.click(screen.getByRole('button', { name: 'Show' }));
    expect(field()).not.toHaveAttribute('type', 'password');
    expect(screen.getByRole('button', { name: 'Hide' })).toBeInTheDocument();
  });

  it('keeps showing the text of a caller that ignores changes, and takes none while loading', async () => {
    const { rerender } = await draw({ value: 'fixed' });
    type('other');
    expect(field().value).toBe('fixed');
    rerender(<Input testID="field" value="fixed" loading />);
    expect(field()).toHaveAttribute('readonly');
  });
});
