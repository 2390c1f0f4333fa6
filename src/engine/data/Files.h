#pragma once

#include <filesystem>
#include <optional>
#include <string_view>

#include "engine/runtime/Bytes.h"
#include "engine/runtime/Error.h"

namespace Engine {

/// Thrown when a file cannot be read or written. The message contains its name and the reason.
class FileError : public ErrorKind<FileError> {
    using ErrorKind::ErrorKind;
};

/// Who may read the written file, unless the process's umask is stricter.
enum class FileAccess { Everyone, OwnerOnly };

/// Returns the content of a file, or nullopt if it does not exist.
std::optional<Bytes> ReadFile(const std::filesystem::path& path);

/// Replaces a whole file, and creates its folder if it is missing. After a crash or a power failure, the file
/// has either the old or the new content, never a part. When the call returns, the new content is on disk.
void WriteFile(const std::filesystem::path& path, ByteView content,
               FileAccess readers = FileAccess::Everyone);
void WriteFile(const std::filesystem::path& path, std::string_view content,
               FileAccess readers = FileAccess::Everyone);

}  // namespace Engine
