#include "realtime/LobbyFilter.h"

#include <algorithm>

#include "engine/runtime/Text.h"

namespace Realtime {

namespace {

std::string Quote(std::string_view text) {
    return "'" + Engine::Replace(text, "'", "''") + "'";
}

/// Takes pieces off the front of a text. Each method returns whether the piece was there.
class Scanner {
  public:
    explicit Scanner(std::string_view text) : _rest(text) {}

    bool Word(std::string_view word) {
        if (!_rest.starts_with(word)) return false;
        _rest.remove_prefix(word.size());
        return true;
    }
    bool Number(std::int32_t& number) {
        const auto [end, error] = std::from_chars(_rest.data(), _rest.data() + _rest.size(), number);
        if (error != std::errc()) return false;
        _rest.remove_prefix(size_t(end - _rest.data()));
        return true;
    }
    bool Quoted(std::string& text) {
        if (!Word("'")) return false;
        text.clear();
        while (!_rest.empty()) {
            if (Word("''")) {
                text += '\'';
            } else if (Word("'")) {
                return true;
            } else {
                text += _rest.front();
                _rest.remove_prefix(1);
            }
        }
        return false;
    }

  private:
    std::string_view _rest;
};

}  // namespace

std::string LobbyFilter::ToText() const {
    std::string text = "mode = " + Quote(mode) + " AND state <= " + std::to_string(maxState);
    if (minState != 0) text += " AND state >= " + std::to_string(minState);
    if (!levels.empty()) {
        Texts quoted;
        for (const std::string& level : levels) quoted.push_back(Quote(level));
        text += " AND level IN (" + Engine::Join(quoted, ",") + ")";
    }
    if (sandbox) text += " AND sandbox = " + std::to_string(*sandbox);
    return text;
}

std::optional<LobbyFilter> LobbyFilter::Parse(std::string_view text) {
    LobbyFilter filter;
    Scanner scanner(text);
    if (!scanner.Word("mode = ") || !scanner.Quoted(filter.mode) || !scanner.Word(" AND state <= ") ||
        !scanner.Number(filter.maxState)) {
        return std::nullopt;
    }
    if (scanner.Word(" AND state >= ") && !scanner.Number(filter.minState)) return std::nullopt;
    if (scanner.Word(" AND level IN (")) {
        do {
            if (!scanner.Quoted(filter.levels.emplace_back())) return std::nullopt;
        } while (scanner.Word(","));
        if (!scanner.Word(")")) return std::nullopt;
    }
    if (scanner.Word(" AND sandbox = ") && !scanner.Number(filter.sandbox.emplace())) return std::nullopt;
    if (filter.ToText() != text) return std::nullopt;
    return filter;
}

bool LobbyFilter::Matches(const std::function<Value(const char* key)>& property) const {
    const Value roomMode = property(PropertyKeys::Mode);
    const Value state = property(PropertyKeys::State);
    if (!roomMode.Is<std::string>() || roomMode.As<std::string>() != mode) return false;
    if (!state.Is<std::uint8_t>() || state.As<std::uint8_t>() > maxState ||
        state.As<std::uint8_t>() < minState)
        return false;
    if (!levels.empty()) {
        const Value level = property(PropertyKeys::Level);
        if (!level.Is<std::string>() || std::ranges::count(levels, level.As<std::string>()) == 0)
            return false;
    }
    if (sandbox) {
        const Value flag = property(PropertyKeys::Sandbox);
        if (!flag.Is<std::int32_t>() || flag.As<std::int32_t>() != *sandbox) return false;
    }
    return true;
}

}  // namespace Realtime
