#pragma once

#include <string>

#include "engine/runtime/Bytes.h"
#include "engine/runtime/Error.h"

namespace Engine {

/// Thrown when a file cannot be downloaded. The message contains the reason.
class DownloadError : public ErrorKind<DownloadError> {
    using ErrorKind::ErrorKind;
};

/// Downloads a file over HTTP or HTTPS. Blocks until it is done, so use worker threads. Throws DownloadError
/// for any other kind of address, for an unsuccessful response, if nothing arrives for 20 s, and if the file
/// is larger than the limit.
Bytes DownloadData(const std::string& address, std::size_t maxBytes = 64 << 20);
std::string DownloadText(const std::string& address, std::size_t maxBytes = 64 << 20);

}  // namespace Engine
