#pragma once

#include <string>
#include <vector>

#include "engine/runtime/Error.h"
#include "engine/runtime/Text.h"

namespace Vornhelm::Tarnwick {

/// Logging for the game. Each class has its own log, created on first use:
///
///     static const Log& log = Log::Of<InventoryManager>();
///     if (log.IsDebugEnabled()) log.Debug(Engine::Format("{0} items", count));
///
/// Debug messages are discarded, and creating a log disables the engine's journal: players' phones keep no
/// logs. The journal still keeps errors, for tests and scripted games, and the program prints them.
class Log {
  public:
    /// Returns the log of a class, with the class's name as the tag.
    template <class T>
    static const Log& Of() {
        static const Log& log =
            *new Log(Engine::NameOf(typeid(T)));  // still used while statics are destroyed
        return log;
    }
    static Log Create(std::string tag) { return Log(std::move(tag)); }
    explicit Log(std::string tag);

    const std::string& Tag() const { return _tag; }

    bool IsDebugEnabled() const { return false; }
    void Debug(std::string_view message) const {}
    template <class... Arguments>
    void DebugFormat(std::string_view format, const Arguments&... arguments) const {}

    void Error(std::string_view message) const;
    void Error(const std::exception_ptr& error) const;

  private:
    std::string _tag;
};

/// Marks an expensive section for a profiler. Does nothing, because there is none.
class ProfilerMarker {
  public:
    static ProfilerMarker Create(std::string name) { return ProfilerMarker(std::move(name)); }
    explicit ProfilerMarker(std::string name) : _name(std::move(name)) {}

    const std::string& Name() const { return _name; }
    void Begin(std::string_view section) const {}
    template <class Context>
    void BeginWithContext(const Context& context) const {}
    void End() const {}

  private:
    std::string _name;
};

}  // namespace Vornhelm::Tarnwick
