#include "Engine/Network/PacedConnections.h"

#include <gio/gio.h>

#include <mutex>
#include <utility>

namespace quenrel {

namespace {

constexpr gint64 kLongestTurn = 10'000;  // microseconds

struct PacedInput {
    GFilterInputStream parent;
    gint64 turn, start;  // when that turn began, and when it first came here
};
struct PacedInputClass {
    GFilterInputStreamClass parent;
};

GPollableInputStream* SocketOf(GPollableInputStream* stream) {
    return G_POLLABLE_INPUT_STREAM(g_filter_input_stream_get_base_stream(G_FILTER_INPUT_STREAM(stream)));
}

bool IsTurnOver(PacedInput& input) {
    GSource* source = g_main_current_source();
    if (!source) return false;
    const gint64 now = g_get_monotonic_time(), turn = g_source_get_time(source);
    if (std::exchange(input.turn, turn) != turn) input.start = now;
    return now > input.start + kLongestTurn;
}

gssize ReadWhatIsThere(GPollableInputStream* stream, void* buffer, gsize size, GError** error) {
    if (IsTurnOver(*reinterpret_cast<PacedInput*>(stream))) {
        g_set_error_literal(error, G_IO_ERROR, G_IO_ERROR_WOULD_BLOCK, "The turn is over");
        return -1;
    }
    return g_pollable_input_stream_read_nonblocking(SocketOf(stream), buffer, size, nullptr, error);
}

gboolean IsReadable(GPollableInputStream* stream) { return g_pollable_input_stream_is_readable(SocketOf(stream)); }

GSource* CreateSource(GPollableInputStream* stream, GCancellable* cancellable) {
    GSource* ofSocket = g_pollable_input_stream_create_source(SocketOf(stream), cancellable);
    GSource* source = g_pollable_source_new_full(stream, ofSocket, cancellable);
    g_source_unref(ofSocket);
    return source;
}

void paced_input_pollable_init(GPollableInputStreamInterface* interface) {
    interface->read_nonblocking = ReadWhatIsThere;
    interface->is_readable = IsReadable;
    interface->create_source = CreateSource;
}

G_DEFINE_TYPE_WITH_CODE(PacedInput, paced_input, G_TYPE_FILTER_INPUT_STREAM,
                        G_IMPLEMENT_INTERFACE(G_TYPE_POLLABLE_INPUT_STREAM, paced_input_pollable_init))

void paced_input_class_init(PacedInputClass*) {}
void paced_input_init(PacedInput*) {}

GInputStream* (*gInputOfSocket)(GIOStream* connection);

GInputStream* GetInput(GIOStream* connection) {
    constexpr const char* kKey = "quenrel-paced-input";
    if (void* known = g_object_get_data(G_OBJECT(connection), kKey)) return G_INPUT_STREAM(known);
    void* input = g_object_new(paced_input_get_type(), "base-stream", gInputOfSocket(connection), "close-base-stream",
                               FALSE, nullptr);
    g_object_set_data_full(G_OBJECT(connection), kKey, input, g_object_unref);
    return G_INPUT_STREAM(input);
}

}  // namespace

// GIO makes the connections itself and has no place for a stream of ours, so it goes into their class.
void PaceConnections() {
    static std::once_flag done;
    std::call_once(done, [] {
        auto* connections = static_cast<GIOStreamClass*>(g_type_class_ref(G_TYPE_TCP_CONNECTION));
        gInputOfSocket = std::exchange(connections->get_input_stream, GetInput);
    });
}

}  // namespace quenrel
