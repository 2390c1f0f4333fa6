#include "engine/data/Files.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <atomic>
#include <cerrno>
#include <system_error>

#include "engine/runtime/Text.h"

namespace Engine {
namespace {

[[noreturn]] void Fail(std::string_view what, const std::filesystem::path& path) {
    throw FileError(
        Format("cannot {0} {1}: {2}", what, path.string(), std::generic_category().message(errno)));
}

/// An open file, closed at the end of its scope.
class OpenFile {
  public:
    OpenFile(const std::filesystem::path& path, int flags, mode_t mode = 0)
        : _handle(open(path.c_str(), flags | O_CLOEXEC, mode)) {}
    ~OpenFile() {
        if (_handle >= 0) close(_handle);
    }
    OpenFile(const OpenFile&) = delete;
    OpenFile& operator=(const OpenFile&) = delete;

    bool IsOpen() const { return _handle >= 0; }
    int Handle() const { return _handle; }

  private:
    int _handle;
};

bool WriteAll(const OpenFile& file, ByteView content) {
    while (!content.empty()) {
        const ssize_t written = write(file.Handle(), content.data(), content.size());
        if (written < 0 && errno != EINTR) return false;
        content = content.subspan(std::max<ssize_t>(written, 0));
    }
    return fsync(file.Handle()) == 0;
}

/// Returns a name next to the file that no other thread or process uses.
std::filesystem::path TemporaryFor(const std::filesystem::path& path) {
    static std::atomic<unsigned> counter = 0;
    return path.string() + Format(".{0}-{1}.tmp", getpid(), ++counter);
}

}  // namespace

std::optional<Bytes> ReadFile(const std::filesystem::path& path) {
    const OpenFile file(path, O_RDONLY);
    if (!file.IsOpen()) {
        if (errno == ENOENT || errno == ENOTDIR) return std::nullopt;
        Fail("open", path);
    }
    struct stat state{};
    fstat(file.Handle(), &state);
    Bytes content(state.st_size + 1);  // one more, to see the end without growing
    for (std::size_t size = 0;;) {
        const ssize_t count = read(file.Handle(), content.data() + size, content.size() - size);
        if (count < 0 && errno != EINTR) Fail("read", path);
        if (count == 0) {
            content.resize(size);
            return content;
        }
        size += std::max<ssize_t>(count, 0);
        if (size == content.size()) content.resize(2 * size);
    }
}

void WriteFile(const std::filesystem::path& path, ByteView content, FileAccess readers) {
    const std::filesystem::path folder = path.has_parent_path() ? path.parent_path() : ".";
    std::error_code ignored;  // opening the file reports what is wrong with the folder
    std::filesystem::create_directories(folder, ignored);
    const std::filesystem::path temporary = TemporaryFor(path);
    {
        const OpenFile file(temporary, O_WRONLY | O_CREAT | O_TRUNC,
                            readers == FileAccess::OwnerOnly ? 0600 : 0666);
        if (!file.IsOpen()) Fail("write", path);
        if (!WriteAll(file, content)) {
            const int reason = errno;
            unlink(temporary.c_str());
            errno = reason;
            Fail("write", path);
        }
    }
    if (rename(temporary.c_str(), path.c_str()) != 0) {
        const int reason = errno;
        unlink(temporary.c_str());
        errno = reason;
        Fail("replace", path);
    }
    const OpenFile entry(folder, O_RDONLY | O_DIRECTORY);
    if (entry.IsOpen()) fsync(entry.Handle());  // the new name is part of the folder
}

void WriteFile(const std::filesystem::path& path, std::string_view content, FileAccess readers) {
    WriteFile(path, AsBytes(content), readers);
}

}  // namespace Engine
