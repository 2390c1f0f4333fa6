#pragma once

#include <filesystem>
#include <optional>
#include <string_view>

#include "engine/runtime/Bytes.h"
#include "engine/runtime/Error.h"

namespace Engine {

/// A file that cannot be read or written; the message names it and the reason.
class FileError : public ErrorKind<FileError> {
    using ErrorKind::ErrorKind;
};

/// Who may read a new file besides the user who owns it.
enum class FileReaders { Everyone, OwnerOnly };

/// A whole file; none when it does not exist.
std::optional<Bytes> ReadFile(const std::filesystem::path& path);

/// Replaces a whole file, and makes its folder when that is missing. After a crash or a loss of power the old
/// content is there or the new one, never a part. When the call returns, the new one is on disk.
void WriteFile(const std::filesystem::path& path, ByteView content,
               FileReaders readers = FileReaders::Everyone);
void WriteFile(const std::filesystem::path& path, std::string_view content,
               FileReaders readers = FileReaders::Everyone);

}  // namespace Engine
