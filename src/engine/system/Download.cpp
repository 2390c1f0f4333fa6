#include "engine/system/Download.h"

#include <curl/curl.h>

#include <memory>

#include "engine/runtime/RealTimeWork.h"

namespace Engine {
namespace {

template <class Buffer>
struct Target {
    Buffer buffer;
    std::size_t maxBytes;

    static std::size_t Append(const char* data, std::size_t, std::size_t size, void* to) {
        auto& target = *static_cast<Target*>(to);
        if (size > target.maxBytes - target.buffer.size()) return 0;  // aborts the transfer
        target.buffer.insert(target.buffer.end(), data, data + size);
        return size;
    }
};

template <class Buffer>
Buffer Download(const std::string& address, std::size_t maxBytes) {
    static const CURLcode prepared = curl_global_init(CURL_GLOBAL_DEFAULT);
    const std::unique_ptr<CURL, void (*)(CURL*)> transfer(prepared == CURLE_OK ? curl_easy_init() : nullptr,
                                                          curl_easy_cleanup);
    if (!transfer) throw DownloadError("downloads do not work on this machine");
    const RealTimeWork work;
    Target<Buffer> target{{}, maxBytes};
    char reason[CURL_ERROR_SIZE] = "";
    const auto set = [&](CURLoption option, auto value) { curl_easy_setopt(transfer.get(), option, value); };
    set(CURLOPT_URL, address.c_str());
    set(CURLOPT_PROTOCOLS_STR, "http,https");
    set(CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
    set(CURLOPT_FOLLOWLOCATION, 1L);
    set(CURLOPT_MAXREDIRS, 10L);
    set(CURLOPT_FAILONERROR, 1L);
    set(CURLOPT_NOSIGNAL, 1L);
    set(CURLOPT_ACCEPT_ENCODING, "");
    set(CURLOPT_CONNECTTIMEOUT, 10L);
    set(CURLOPT_LOW_SPEED_LIMIT, 1L);
    set(CURLOPT_LOW_SPEED_TIME, 20L);
    set(CURLOPT_ERRORBUFFER, reason);
    set(CURLOPT_WRITEFUNCTION, Target<Buffer>::Append);
    set(CURLOPT_WRITEDATA, &target);
    const CURLcode result = curl_easy_perform(transfer.get());
    if (result != CURLE_OK) {
        const std::string why = result == CURLE_WRITE_ERROR ? "it is too large"
                                : *reason                   ? reason
                                                            : curl_easy_strerror(result);
        throw DownloadError("cannot download " + address + ": " + why);
    }
    return std::move(target.buffer);
}

}  // namespace

Bytes DownloadData(const std::string& address, std::size_t maxBytes) {
    return Download<Bytes>(address, maxBytes);
}
std::string DownloadText(const std::string& address, std::size_t maxBytes) {
    return Download<std::string>(address, maxBytes);
}

}  // namespace Engine
