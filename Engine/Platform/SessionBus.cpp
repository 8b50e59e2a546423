#include "Engine/Platform/SessionBus.h"

#include <stdexcept>
#include <string>

namespace quenrel {

namespace {

constexpr int kMilliseconds = 5000;

}  // namespace

SessionBus::SessionBus() {
    const char* set = g_getenv("DBUS_SESSION_BUS_ADDRESS");
    const std::string address = set ? set : std::string("unix:path=") + g_get_user_runtime_dir() + "/bus";
    const auto flags = GDBusConnectionFlags(G_DBUS_CONNECTION_FLAGS_AUTHENTICATION_CLIENT |
                                            G_DBUS_CONNECTION_FLAGS_MESSAGE_BUS_CONNECTION);
    _connection = g_dbus_connection_new_for_address_sync(address.c_str(), flags, nullptr, nullptr, nullptr);
}

SessionBus::~SessionBus() {
    if (!_connection) return;
    g_dbus_connection_close_sync(_connection, nullptr, nullptr);
    g_object_unref(_connection);
}

bool SessionBus::Has(const BusService& service) const {
    if (!_connection) return false;
    g_autoptr(GVariant) owner = g_dbus_connection_call_sync(
        _connection, "org.freedesktop.DBus", "/", "org.freedesktop.DBus", "GetNameOwner",
        g_variant_new("(s)", service.name), nullptr, G_DBUS_CALL_FLAGS_NONE, kMilliseconds, nullptr, nullptr);
    return owner != nullptr;
}

SessionBus::Answer SessionBus::Call(const BusService& service, const char* method, GVariant* newArguments) const {
    g_autoptr(GVariant) arguments = newArguments ? g_variant_ref_sink(newArguments) : nullptr;
    if (!_connection) throw std::runtime_error("There is no session bus");
    g_autoptr(GError) error = nullptr;
    GVariant* answer =
        g_dbus_connection_call_sync(_connection, service.name, service.path, service.interface, method, arguments,
                                    nullptr, G_DBUS_CALL_FLAGS_NONE, kMilliseconds, nullptr, &error);
    if (!answer) throw std::runtime_error(std::string(method) + ": " + error->message);
    return {answer, g_variant_unref};
}

}  // namespace quenrel
