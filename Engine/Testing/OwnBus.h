/*
 * Starts a private dbus-daemon, points this process's session bus address at it and takes a name
 * there on a second connection. Calls pass through a filter on GDBus's worker thread, which notes
 * and answers them; the mutex guards the notes between that thread and the test. It has to exist
 * before the tested code first asks for the session bus, because GIO shares that connection.
 */
#pragma once

#include <gio/gio.h>

#include <map>
#include <mutex>

#include "Engine/Data/TemporaryFolder.h"
#include "Engine/Services/ChildProcess.h"

namespace quenrel {

// For tests: a session bus of their own, on which one program answers every call and writes it down.
class OwnBus {
public:
    // `answers` are GVariants' texts, by method; all others get an empty one.
    explicit OwnBus(const char* name, std::map<std::string, std::string> answers = {}) : _answers(std::move(answers)) {
        const std::string address = _daemon.Pipe().ReadLine().value();
        setenv("DBUS_SESSION_BUS_ADDRESS", address.c_str(), 1);
        const auto flags = GDBusConnectionFlags(G_DBUS_CONNECTION_FLAGS_AUTHENTICATION_CLIENT |
                                                G_DBUS_CONNECTION_FLAGS_MESSAGE_BUS_CONNECTION);
        _program = g_dbus_connection_new_for_address_sync(address.c_str(), flags, nullptr, nullptr, nullptr);
        // Set before the name is requested, so that no call to the name can arrive unanswered.
        g_dbus_connection_add_filter(_program, Answer, this, nullptr);
        g_variant_unref(g_dbus_connection_call_sync(_program, "org.freedesktop.DBus", "/", "org.freedesktop.DBus",
                                                    "RequestName", g_variant_new("(su)", name, 0), nullptr,
                                                    G_DBUS_CALL_FLAGS_NONE, -1, nullptr, nullptr));
    }
    ~OwnBus() {
        g_dbus_connection_close_sync(_program, nullptr, nullptr);
        g_object_unref(_program);
    }

    // Empties the list too, so the next call returns only what came since. A call Play with ('a',
    // 1) reads "Play('a', 1)", one without a body just "Play".
    std::vector<std::string> TakeCalls() {
        const std::lock_guard lock(_mutex);
        return std::exchange(_calls, {});
    }

private:
    static GDBusMessage* Answer(GDBusConnection* program, GDBusMessage* call, gboolean, gpointer data) {
        if (g_dbus_message_get_message_type(call) != G_DBUS_MESSAGE_TYPE_METHOD_CALL) return call;
        if (!g_dbus_message_get_sender(call)) return call;  // its own
        auto& self = *static_cast<OwnBus*>(data);
        GVariant* body = g_dbus_message_get_body(call);
        const g_autofree char* arguments = body ? g_variant_print(body, false) : g_strdup("");
        // Noted before the reply goes out: whoever has an answer finds its call in TakeCalls().
        const std::lock_guard lock(self._mutex);
        self._calls.push_back(g_dbus_message_get_member(call) + std::string(arguments));
        g_autoptr(GDBusMessage) reply = g_dbus_message_new_method_reply(call);
        if (const auto answer = self._answers.find(g_dbus_message_get_member(call)); answer != self._answers.end()) {
            // A message's body must be a tuple, so an answer reads "(true,)" and not "true".
            g_dbus_message_set_body(reply, g_variant_new_parsed(answer->second.c_str()));
        }
        g_dbus_connection_send_message(program, reply, G_DBUS_SEND_MESSAGE_FLAGS_NONE, nullptr, nullptr);
        // The filter owns the message; returning null ends its way here.
        g_object_unref(call);
        return nullptr;
    }

    // Stands before the daemon, whose arguments need the folder's path.
    TemporaryFolder _folder;
    ChildProcess _daemon{"/usr/bin/dbus-daemon",
                         {"--session", "--print-address", "--address=unix:path=" + (_folder / "bus").string()}};
    GDBusConnection* _program;
    const std::map<std::string, std::string> _answers;
    std::mutex _mutex;
    std::vector<std::string> _calls;
};

}  // namespace quenrel
