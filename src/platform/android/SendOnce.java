package app.nuvra.mobile;

import com.facebook.react.modules.network.OkHttpClientProvider;
import java.io.IOException;
import java.util.concurrent.TimeUnit;
import okhttp3.Dispatcher;
import okhttp3.Interceptor;
import okhttp3.MediaType;
import okhttp3.OkHttpClient;
import okhttp3.Request;
import okhttp3.RequestBody;
import okhttp3.Response;
import okio.BufferedSink;

/**
 * Lets a request that changes something leave the phone once. By itself the phone sends it again when the connection breaks or
 * the server was slow, and money would move twice.
 */
final class SendOnce implements Interceptor {
  /** A connection that no longer answers, as after a change of the VPN, is given up. Else every request would wait for it. */
  private static final int SECONDS_BETWEEN_PINGS = 10;

  /** By itself the phone sends five at a time, and what waits for its turn runs out of time. */
  private static final int MOST_REQUESTS_TO_ONE_HOST = 32;

  /** To be called before the app's code makes its first request. */
  static void install() {
    OkHttpClientProvider.setOkHttpClientFactory(SendOnce::createClient);
  }

  /** Without a cache, no answer stays on the disk. */
  private static OkHttpClient createClient() {
    Dispatcher dispatcher = new Dispatcher();
    dispatcher.setMaxRequestsPerHost(MOST_REQUESTS_TO_ONE_HOST);
    return OkHttpClientProvider.createClientBuilder()
        .dispatcher(dispatcher)
        .pingInterval(SECONDS_BETWEEN_PINGS, TimeUnit.SECONDS)
        .addInterceptor(new SendOnce())
        .build();
  }

  @Override
  public Response intercept(Chain chain) throws IOException {
    Request request = chain.request();
    String method = request.method();
    if (method.equals("GET") || method.equals("HEAD")) return chain.proceed(request);
    // Only a body can say "once", so a DELETE without one gets an empty one.
    RequestBody body = request.body();
    if (body == null) body = RequestBody.create(new byte[0], (MediaType) null);
    return chain.proceed(request.newBuilder().method(method, new OneShotBody(body)).build());
  }

  private static final class OneShotBody extends RequestBody {
    private final RequestBody body;

    OneShotBody(RequestBody body) {
      this.body = body;
    }

    @Override
    public MediaType contentType() {
      return body.contentType();
    }

    @Override
    public long contentLength() throws IOException {
      return body.contentLength();
    }

    @Override
    public boolean isOneShot() {
      return true;
    }

    @Override
    public void writeTo(BufferedSink sink) throws IOException {
      body.writeTo(sink);
    }
  }
}
