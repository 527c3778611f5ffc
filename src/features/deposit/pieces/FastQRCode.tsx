import { memo } from 'react';
import Svg, { Path } from 'react-native-svg';
import type { QRCodePathData } from './qrCodePath';

interface FastQRCodeProps {
  qrCodeData: QRCodePathData;
  size: number;
  color: string;
}

/** A QR code without the light margin that scanners need: whoever draws it leaves that free. */
function FastQRCode({ qrCodeData: { pathData, qrCodeSize }, size, color }: FastQRCodeProps) {
  return (
    <Svg width={size} height={size} viewBox={`0 0 ${qrCodeSize} ${qrCodeSize}`}>
      <Path d={pathData} fill={color} />
    </Svg>
  );
}

export const MemoFastQRCode = memo(FastQRCode);
