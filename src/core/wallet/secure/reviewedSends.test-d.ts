import { secureRelayService } from './secureRelayService';
import { sendPolygonTransaction } from './sends/sendPaidEvm';
import { signAndSendSolanaTransaction } from './sends/signAndSendSolana';

/** Never run: it stops compiling as soon as something that others have prepared can be sent without a look at it. */
export async function nothingSentWithoutReview(
  sdk: Parameters<typeof signAndSendSolanaTransaction>[0]['sdk'],
): Promise<void> {
  // @ts-expect-error
  await sendPolygonTransaction({ payload: { to: '0x' } });
  // @ts-expect-error
  await signAndSendSolanaTransaction({ sdk, base64Tx: '' });
  // @ts-expect-error
  await secureRelayService.executeRelayStep({ data: {} }, 137);
}
