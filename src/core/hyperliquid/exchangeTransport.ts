import { HttpRequestError, HttpTransport } from '@nktkas/hyperliquid';
import { sendUntilHeard } from './secure/sendUntilHeard';

/** A refusal on the way is no answer of the exchange: here, signed actions get one. */
export class ExchangeTransport extends HttpTransport {
  override async request<Answer>(
    endpoint: Parameters<HttpTransport['request']>[0],
    payload: unknown,
    signal?: AbortSignal,
  ): Promise<Answer> {
    const send = () => super.request<Answer>(endpoint, payload, signal);
    if (endpoint !== 'exchange') return send();
    const end = await sendUntilHeard(
      () =>
        send().then(
          (answer) => ({ answer }),
          (error: unknown) => ({ error }),
        ),
      (ended) => 'error' in ended && ended.error instanceof HttpRequestError && ended.error.response?.status,
    );
    if ('error' in end) throw end.error;
    return end.answer;
  }
}
