#pragma once

#include <string>

#include "engine/runtime/Bytes.h"
#include "engine/runtime/Error.h"

namespace Engine {

/// A file that could not be fetched; the message says from where and why.
class DownloadError : public ErrorKind<DownloadError> {
    using ErrorKind::ErrorKind;
};

/// Fetches a file over HTTP or HTTPS and waits for it: for worker threads. Raises DownloadError for any other
/// kind of address, for an answer that is no success, when nothing comes for 20 s, and beyond the limit.
Bytes DownloadData(const std::string& address, std::size_t mostBytes = 64 << 20);
std::string DownloadText(const std::string& address, std::size_t mostBytes = 64 << 20);

}  // namespace Engine
