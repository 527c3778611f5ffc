import { fireEvent, screen } from '@testing-library/react';
import { renderSettled } from '@/ui/controls/renderSettled';
import { provideAssetMarks } from './assetMarks';
import { TokenImage } from './TokenImage';

const images = () => [...document.querySelectorAll('img')].map((image) => image.getAttribute('src'));
const fail = () => {
  const [image] = document.querySelectorAll('img');
  if (image) fireEvent.error(image);
};

beforeEach(() =>
  provideAssetMarks({
    chainLogos: { usdc: 'https://logos.test/usdc.png', solana: 'https://logos.test/solana.png' },
    isTokenVerified: (address) => address === '0xlisted',
  }),
);

it('shows the own USDC logo and the badge of a known chain, whatever the catalogue says', async () => {
  await renderSettled(<TokenImage symbol=" usdc " logoURI="https://fake.test/usdc.png" chainID="solana" />);
  expect(images()).toEqual(['https://logos.test/usdc.png', 'https://logos.test/solana.png']);
});

it('puts letters in the place of a missing or broken logo, and tries another address', async () => {
  const { rerender } = await renderSettled(<TokenImage symbol="eth" chainID="unheard-of" />);
  expect(screen.getByText('ET')).toBeVisible();
  expect(images()).toEqual([]);

  const from = (host: string) => <TokenImage symbol="eth" logoURI={`https://${host}.test/eth.png`} />;
  rerender(from('broken'));
  fail();
  expect(screen.getByText('ET')).toBeVisible();
  rerender(from('good'));
  expect(images()).toEqual(['https://good.test/eth.png']);
  rerender(from('broken'));
  expect(screen.getByText('ET')).toBeVisible();
});

it.each([
  [{ address: '0xlisted' }, true],
  [{ address: '0xlisted', verified: false }, false],
  [{ verified: true }, true],
  [{}, false],
])('%o bears the verified mark: %s', async (props, isMarked) => {
  await renderSettled(<TokenImage symbol="ETH" {...props} />);
  expect(screen.queryByLabelText('Verified') !== null).toBe(isMarked);
});
