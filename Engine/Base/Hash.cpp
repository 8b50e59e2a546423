/*
 * Gives the SHA-256 of some bytes as hexadecimal text, computed by GLib, whose buffer is freed on
 * return.
 */
#include "Engine/Base/Hash.h"

#include <glib.h>

#include <memory>

namespace quenrel {

std::string Sha256(std::string_view bytes) {
    const std::unique_ptr<char, decltype(&g_free)> digits(
        g_compute_checksum_for_data(G_CHECKSUM_SHA256, reinterpret_cast<const guchar*>(bytes.data()), bytes.size()),
        g_free);
    return digits.get();
}

}  // namespace quenrel
