// Files and folders that only the server's user reads. Failures throw IoError.
#pragma once

#include "Engine/Data/Files.h"

namespace quenrel::server {

// With those above it, where they are missing. One that is there keeps its rights, but has to be writable.
void MakePrivateFolder(const Path& folder);

// Throws when the folder's disk has less than this left.
void ExpectFreeDisk(const Path& folder, uint64_t bytes);

// The whole file appears at once, or false: the name is taken, maybe just now by another server.
bool WriteNewFile(const Path& file, std::string_view content);

// Deletes, here and below, what a kill has kept WriteNewFile from finishing. Another server may be writing the files
// of the last hour.
void ClearUnfinishedFiles(const Path& folder);

// All of these lines, or none.
void AppendLines(const Path& file, std::string_view lines);

}  // namespace quenrel::server
