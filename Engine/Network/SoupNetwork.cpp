// The real network. Jobs live on the sockets' thread and post what they learn to the main thread.
#include <linux/tcp.h>
#include <netinet/in.h>
#include <sys/socket.h>

#include "Engine/Base/Time.h"
#include "Engine/Network/Network.h"
#include "Engine/Network/SoupThread.h"

namespace quenrel {

namespace {

constexpr size_t kLargestFrame = 1 << 20;
constexpr unsigned kPingSeconds = 4;
constexpr uint64_t kMostWithoutFrame = 16 << 20;  // well above what the system holds unread
constexpr size_t kMostWaiting = 16 << 20;         // bytes
constexpr double kMeterSeconds = 0.25, kSecondsToClose = 5;

std::string TakeMessage(GError* error) {
    std::string message = error->message;
    g_error_free(error);
    return message;
}

// None for what is no web address.
GOwned<SoupMessage> MakeMessage(const std::string& method, const std::string& url) {
    g_autoptr(GUri) uri = g_uri_parse(url.c_str(), static_cast<GUriFlags>(SOUP_HTTP_URI_FLAGS), nullptr);
    const char* const schemes[] = {"http", "https", "ws", "wss", nullptr};
    if (!uri || !g_strv_contains(schemes, g_uri_get_scheme(uri)) || !g_uri_get_host(uri) || !*g_uri_get_host(uri)) {
        return nullptr;
    }
    GOwned<SoupMessage> message(soup_message_new_from_uri(method.c_str(), uri));
    soup_message_add_flags(message.get(), SOUP_MESSAGE_NO_REDIRECT);  // it would take the token along
    return message;
}

class Exchange : public SoupThread::Job {
public:
    Exchange(HttpRequest request, CompletionSource<HttpAnswer> result)
        : _request(std::move(request)), _result(std::move(result)) {}

    void Begin(SoupThread& thread) override {
        _thread = &thread;
        _message = MakeMessage(_request.method, _request.url);
        if (!_message) return Fail("Not a web address");
        SoupMessageHeaders* headers = soup_message_get_request_headers(_message.get());
        for (const auto& [name, value] : _request.headers) {
            soup_message_headers_replace(headers, name.c_str(), value.c_str());
        }
        if (_request.method != "GET") {
            GBytes* body = g_bytes_new(_request.body.data(), _request.body.size());
            soup_message_set_request_body_from_bytes(_message.get(), "application/json", body);
            g_bytes_unref(body);
            // The library opens a new connection for what it must not repeat; kept, they would pile up at the server.
            soup_message_headers_replace(headers, "Connection", "close");
        }
        soup_session_send_async(thread.SessionFor(_message.get()), _message.get(), G_PRIORITY_DEFAULT, _cancel.get(),
                                OnHeaders, this);
    }
    void Abort() override { g_cancellable_cancel(_cancel.get()); }

private:
    static void OnHeaders(GObject* session, GAsyncResult* result, void* data) {
        Exchange& self = *static_cast<Exchange*>(data);
        GError* error = nullptr;
        self._stream.reset(soup_session_send_finish(SOUP_SESSION(session), result, &error));
        if (error) return self.Fail(TakeMessage(error));
        self._answer.status = static_cast<int>(soup_message_get_status(self._message.get()));
        self.ReadOn();
    }
    void ReadOn() {
        g_input_stream_read_async(_stream.get(), _piece, sizeof _piece, G_PRIORITY_DEFAULT, _cancel.get(), OnPiece,
                                  this);
    }
    static void OnPiece(GObject* stream, GAsyncResult* result, void* data) {
        Exchange& self = *static_cast<Exchange*>(data);
        GError* error = nullptr;
        const gssize count = g_input_stream_read_finish(G_INPUT_STREAM(stream), result, &error);
        if (error) return self.Fail(TakeMessage(error));
        self._answer.body.append(self._piece, static_cast<size_t>(count));
        if (self._answer.body.size() > self._request.largestAnswer) return self.Fail("The answer is too large");
        if (count > 0) return self.ReadOn();
        Scheduler::Post([result = self._result, answer = std::move(self._answer)]() mutable {
            result.TrySetResult(std::move(answer));
        });
        self.End();
    }
    void Fail(std::string why) {
        if (g_cancellable_is_cancelled(_cancel.get())) {
            _result.TrySetCancelled();
        } else {
            Scheduler::Post(
                [result = _result, why] { result.TrySetFault(std::make_exception_ptr(NetworkError(why))); });
        }
        Abort();
        End();
    }
    void End() {
        // Cancelled, closing doesn't read what is left of the answer, which may never end.
        if (_stream) g_input_stream_close(_stream.get(), _cancel.get(), nullptr);
        _stream.reset();
        _message.reset();
        _thread->Finish(*this);
    }

    const HttpRequest _request;
    const CompletionSource<HttpAnswer> _result;
    const GOwned<GCancellable> _cancel{g_cancellable_new()};
    SoupThread* _thread = nullptr;
    GOwned<SoupMessage> _message;
    GOwned<GInputStream> _stream;
    HttpAnswer _answer;
    char _piece[16 << 10];
};

class WebSocket : public SoupThread::Job {
public:
    WebSocket(std::string url, INetwork::Listener listener) : _url(std::move(url)), _listener(std::move(listener)) {}

    void Begin(SoupThread& thread) override {
        _thread = &thread;
        _message = MakeMessage("GET", _url);
        if (!_message) return End({LineEvent::Kind::Refused, "Not a web address"});
        g_signal_connect(_message.get(), "network-event", G_CALLBACK(OnNetworkEvent), this);
        soup_session_websocket_connect_async(thread.SessionFor(_message.get()), _message.get(), nullptr, nullptr,
                                             G_PRIORITY_DEFAULT, _cancel.get(), OnConnected, this);
    }
    void Abort() override {
        Close();
        if (_connection) End({LineEvent::Kind::Broken, "The game ends"});
    }
    void Send(const std::string& frame) {
        if (IsOpen()) soup_websocket_connection_send_text(_connection.get(), frame.c_str());
    }
    void Close() {
        Ignore();
        g_cancellable_cancel(_cancel.get());
        if (IsOpen()) soup_websocket_connection_close(_connection.get(), SOUP_WEBSOCKET_CLOSE_NORMAL, nullptr);
    }

    // These are for the main thread as well: the library reads on for as long as something comes, and its own thread
    // gets no turn meanwhile.
    void Ignore() { _isUnwanted = true; }
    void HangUp() {
        const std::lock_guard lock(_mutex);
        if (_socket) shutdown(g_socket_get_fd(_socket.get()), SHUT_RDWR);
    }
    // The library bounds each fragment but joins any number of them, and tells of none: only the socket shows it.
    void Measure() {
        const uint64_t received = BytesReceived();
        if (_hadFrame.exchange(false)) _receivedAtFrame = received;
        if (received > _receivedAtFrame + kMostWithoutFrame) HangUp();
    }

private:
    uint64_t BytesReceived() {
        const std::lock_guard lock(_mutex);
        tcp_info info{};
        socklen_t size = sizeof info;
        if (_socket) getsockopt(g_socket_get_fd(_socket.get()), IPPROTO_TCP, TCP_INFO, &info, &size);
        return info.tcpi_bytes_received;
    }
    bool IsOpen() const {
        return _connection && soup_websocket_connection_get_state(_connection.get()) == SOUP_WEBSOCKET_STATE_OPEN;
    }
    static void OnNetworkEvent(SoupMessage*, GSocketClientEvent event, GIOStream* stream, WebSocket* self) {
        if (event != G_SOCKET_CLIENT_CONNECTED) return;
        const std::lock_guard lock(self->_mutex);
        self->_socket.reset(g_object_ref(g_socket_connection_get_socket(G_SOCKET_CONNECTION(stream))));
    }
    static void OnConnected(GObject* session, GAsyncResult* result, void* data) {
        WebSocket& self = *static_cast<WebSocket*>(data);
        GError* error = nullptr;
        SoupWebsocketConnection* connection =
            soup_session_websocket_connect_finish(SOUP_SESSION(session), result, &error);
        if (error) {
            const auto status = static_cast<int>(soup_message_get_status(self._message.get()));
            return self.End({LineEvent::Kind::Refused, TakeMessage(error), status});
        }
        self._connection.reset(connection);
        soup_websocket_connection_set_max_incoming_payload_size(connection, kLargestFrame);
        soup_websocket_connection_set_keepalive_interval(connection, kPingSeconds);
        g_signal_connect(connection, "message", G_CALLBACK(OnFrame), data);
        g_signal_connect(connection, "pong", G_CALLBACK(OnPong), data);
        g_signal_connect(connection, "error", G_CALLBACK(OnError), data);
        g_signal_connect(connection, "closed", G_CALLBACK(OnClosed), data);
        self.Tell({LineEvent::Kind::Opened});
        if (self._isUnwanted) self.Close();
    }
    static void OnFrame(SoupWebsocketConnection*, int type, GBytes* bytes, WebSocket* self) {
        self->_hadFrame = true;
        if (type != SOUP_WEBSOCKET_DATA_TEXT) return;
        size_t size = 0;
        const auto* text = static_cast<const char*>(g_bytes_get_data(bytes, &size));
        self->Hear({LineEvent::Kind::Frame, std::string(text, text + size)});
    }
    static void OnPong(SoupWebsocketConnection*, GBytes*, WebSocket* self) { self->Hear({LineEvent::Kind::Alive}); }
    static void OnError(SoupWebsocketConnection*, GError* error, WebSocket* self) { self->_error = error->message; }
    static void OnClosed(SoupWebsocketConnection* connection, WebSocket* self) {
        const int code = soup_websocket_connection_get_close_code(connection);
        if (code == 0 || code == SOUP_WEBSOCKET_CLOSE_ABNORMAL)
            return self->End({LineEvent::Kind::Broken, self->_error});
        const char* reason = soup_websocket_connection_get_close_data(connection);
        self->End({LineEvent::Kind::Closed, reason ? reason : "", code});
    }

    void Hear(LineEvent event) {
        if (*_waiting <= kMostWaiting) return Tell(std::move(event));
        HangUp();
        End({LineEvent::Kind::Broken, "The server sends too much"});
    }
    void Tell(LineEvent event) {
        if (_isUnwanted) return;
        *_waiting += sizeof event + event.text.size();
        Scheduler::Post([waiting = _waiting, listener = _listener, event = std::move(event)]() mutable {
            *waiting -= sizeof event + event.text.size();
            listener(std::move(event));
        });
    }
    void End(LineEvent last) {
        Tell(std::move(last));
        if (_message) g_signal_handlers_disconnect_by_data(_message.get(), this);
        if (_connection) g_signal_handlers_disconnect_by_data(_connection.get(), this);
        // The library may still be using the connection further up this call.
        _thread->Post([connection = std::shared_ptr(std::move(_connection))] {});
        _message.reset();
        _thread->Finish(*this);
    }

    const std::string _url;
    const INetwork::Listener _listener;
    const GOwned<GCancellable> _cancel{g_cancellable_new()};
    SoupThread* _thread = nullptr;
    GOwned<SoupMessage> _message;
    GOwned<SoupWebsocketConnection> _connection;
    std::atomic<bool> _isUnwanted = false;
    std::mutex _mutex;
    GOwned<GSocket> _socket;  // written on the thread, under the mutex
    const std::shared_ptr<std::atomic<size_t>> _waiting = std::make_shared<std::atomic<size_t>>();  // for the game
    std::atomic<bool> _hadFrame = false;
    uint64_t _receivedAtFrame = 0;  // the main thread's
    std::string _error = "The connection broke";
};

class Line : public ILine, public Object {
public:
    Line(std::weak_ptr<SoupThread> thread, std::shared_ptr<WebSocket> socket)
        : _thread(std::move(thread)), _socket(std::move(socket)) {
        RunSafe(Watch(), "Watching a line");
    }
    ~Line() override {
        _socket->Ignore();
        if (const auto thread = _thread.lock()) thread->Post([socket = _socket] { socket->Close(); });
        Scheduler::PostAt(Time::RealNow() + kSecondsToClose, [socket = _socket] { socket->HangUp(); });
    }
    void Send(std::string frame) override {
        if (const auto thread = _thread.lock()) {
            thread->Post([socket = _socket, frame = std::move(frame)] { socket->Send(frame); });
        }
    }

private:
    Task<> Watch() {
        for (;;) {
            co_await Delay(kMeterSeconds);
            _socket->Measure();
        }
    }

    std::weak_ptr<SoupThread> _thread;
    std::shared_ptr<WebSocket> _socket;
};

class SoupNetwork : public INetwork, public Object {
public:
    Task<HttpAnswer> Send(HttpRequest request, CancelToken giveUp) override {
        const CompletionSource<HttpAnswer> result;
        const auto exchange = std::make_shared<Exchange>(std::move(request), result);
        Thread().Start(exchange);
        const CancelRegistration aborting = giveUp.OnCancel([self = Ref<SoupNetwork>(this), exchange] {
            if (self) self->_thread->Post([exchange] { exchange->Abort(); });
        });
        co_return co_await result.GetTask();
    }

    std::unique_ptr<ILine> Connect(std::string url, Listener listener) override {
        const auto socket = std::make_shared<WebSocket>(std::move(url), std::move(listener));
        Thread().Start(socket);
        return std::make_unique<Line>(_thread, socket);
    }

private:
    SoupThread& Thread() {
        if (!_thread) _thread = {new SoupThread, LeaveThread};
        return *_thread;
    }

    // Quitting doesn't wait for a thread that a server keeps busy: it is left behind, and ends with the process.
    static void LeaveThread(SoupThread* thread) {
        if (thread->End()) delete thread;
    }

    std::shared_ptr<SoupThread> _thread;
};

}  // namespace

std::unique_ptr<INetwork> OpenNetwork() { return std::make_unique<SoupNetwork>(); }

}  // namespace quenrel
