// The services of the player's desktop.
#pragma once

#include <gio/gio.h>

#include <memory>

namespace quenrel {

struct BusService {
    const char *name, *path, *interface;
};

// The bus that the session has. GLib's own way to it would start one where there is none.
class SessionBus {
public:
    SessionBus();
    ~SessionBus();
    SessionBus(const SessionBus&) = delete;

    bool Has(const BusService& service) const;
    using Answer = std::unique_ptr<GVariant, decltype(&g_variant_unref)>;
    // Throws std::runtime_error where nobody answers. Takes the arguments, which may be new ones.
    Answer Call(const BusService& service, const char* method, GVariant* arguments = nullptr) const;

private:
    GDBusConnection* _connection;
};

}  // namespace quenrel
