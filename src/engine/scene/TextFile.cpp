#include "engine/scene/TextFile.h"

#include <yaml.h>

#include <algorithm>
#include <map>

#include "engine/data/Files.h"
#include "engine/runtime/Sort.h"
#include "engine/runtime/Text.h"

namespace Engine {
namespace {

/// Steps through libyaml's events.
class Events {
  public:
    Events(const std::string& path, std::string_view text) : _path(path) {
        yaml_parser_initialize(&_parser);
        yaml_parser_set_input_string(&_parser, reinterpret_cast<const unsigned char*>(text.data()),
                                     text.size());
        Next();
    }
    ~Events() {
        yaml_event_delete(&_event);
        yaml_parser_delete(&_parser);
    }
    Events(const Events&) = delete;
    Events& operator=(const Events&) = delete;

    const yaml_event_t& Current() const { return _event; }
    yaml_event_type_t Type() const { return _event.type; }
    int Line() const { return int(_event.start_mark.line) + 1; }

    void Next() {
        yaml_event_delete(&_event);
        if (yaml_parser_parse(&_parser, &_event)) return;
        const size_t line = _parser.problem_mark.line + 1, start = _parser.context_mark.line + 1;
        std::string what = _parser.problem ? _parser.problem : "out of memory";
        if (_parser.context && start != line) what += " in the part that starts on line " + ToText(start);
        throw AssetError(_path + ":" + ToText(line) + ": " + what);
    }

  private:
    const std::string& _path;
    yaml_parser_t _parser{};
    yaml_event_t _event{};
};

std::string TextOf(const yaml_char_t* text) {
    return text ? reinterpret_cast<const char*>(text) : "";
}

class TreeReader {
  public:
    TreeReader(TextFile& file, std::string_view text) : _file(file), _events(file.Path(), text) {}

    TextValue ReadFile() {
        while (_events.Type() == YAML_STREAM_START_EVENT || _events.Type() == YAML_DOCUMENT_START_EVENT) {
            _events.Next();
        }
        if (_events.Type() == YAML_STREAM_END_EVENT) return {};
        TextValue root = Read();
        _events.Next();  // the end of the document
        if (_events.Type() != YAML_STREAM_END_EVENT) {
            throw AssetError(_file.Path() + ":" + ToText(_events.Line()) + ": expected a single document");
        }
        return root;
    }

  private:
    TextValue Read() {
        TextValue value;
        value.line = _events.Line();
        const yaml_event_t& event = _events.Current();
        std::string anchor;
        if (event.type == YAML_SCALAR_EVENT) {
            anchor = TextOf(event.data.scalar.anchor);
            value.text.assign(reinterpret_cast<const char*>(event.data.scalar.value),
                              event.data.scalar.length);
            const bool isPlain = event.data.scalar.style == YAML_PLAIN_SCALAR_STYLE;
            const bool isNone = isPlain && (value.text.empty() || value.text == "~" || value.text == "null");
            value.kind = isNone ? TextValue::Kind::None : TextValue::Kind::Text;
            _events.Next();
        } else if (event.type == YAML_ALIAS_EVENT) {
            const auto known = _anchors.find(TextOf(event.data.alias.anchor));
            if (known == _anchors.end()) {
                _file.AddMistake(value, "there is no anchor &" + TextOf(event.data.alias.anchor));
            } else {
                value = known->second;
            }
            _events.Next();
        } else if (event.type == YAML_SEQUENCE_START_EVENT) {
            anchor = TextOf(event.data.sequence_start.anchor);
            value.kind = TextValue::Kind::List;
            _events.Next();
            while (_events.Type() != YAML_SEQUENCE_END_EVENT) value.items.push_back(Read());
            _events.Next();
        } else {
            anchor = TextOf(event.data.mapping_start.anchor);
            value.kind = TextValue::Kind::Map;
            _events.Next();
            while (_events.Type() != YAML_MAPPING_END_EVENT) ReadMember(value);
            _events.Next();
        }
        if (!anchor.empty()) _anchors[anchor] = value;
        return value;
    }

    void ReadMember(TextValue& map) {
        TextValue key = Read();
        if (key.kind == TextValue::Kind::List || key.kind == TextValue::Kind::Map) {
            _file.AddMistake(key, "a name must be text");
        }
        if (map.Find(key.text)) _file.AddMistake(key, "'" + key.text + "' appears twice");
        map.items.push_back(Read());
        map.items.back().key = std::move(key.text);
        map.items.back().line = key.line;
    }

    TextFile& _file;
    Events _events;
    std::map<std::string, TextValue> _anchors;
};

std::string ReadText(const std::string& path) {
    const std::optional<Bytes> content = ReadFile(path);
    if (!content) throw ResourceNotFoundError("there is no file " + path);
    return std::string(AsText(*content));
}

/// Returns how many letters must be added, removed or replaced to turn one text into the other.
size_t Distance(std::string_view a, std::string_view b) {
    std::vector<size_t> row(b.size() + 1);
    for (size_t j = 0; j <= b.size(); ++j) row[j] = j;
    for (size_t i = 1; i <= a.size(); ++i) {
        size_t diagonal = row[0];
        row[0] = i;
        for (size_t j = 1; j <= b.size(); ++j) {
            const size_t replaced = diagonal + (a[i - 1] != b[j - 1]);
            diagonal = row[j];
            row[j] = std::min({replaced, row[j] + 1, row[j - 1] + 1});
        }
    }
    return row[b.size()];
}

}  // namespace

const TextValue* TextValue::Find(std::string_view name) const {
    for (const TextValue& item : items) {
        if (item.key == name) return &item;
    }
    return nullptr;
}

std::string TextValue::Describe() const {
    switch (kind) {
        case Kind::None:
            return "nothing";
        case Kind::Text:
            return "'" + text + "'";
        case Kind::List:
            return "a list of " + ToText(items.size());
        case Kind::Map:
            return "a map";
    }
    return {};
}

TextFile::TextFile(std::string path, std::string_view text) : _path(std::move(path)) {
    _root = TreeReader(*this, text).ReadFile();
}

TextFile::TextFile(const std::string& path) : TextFile(path, ReadText(path)) {}

void TextFile::AddMistake(const TextValue& at, const std::string& what) {
    const Mistake mistake{at.line, what};
    // A part that is used in several places is read several times; list its mistakes only once.
    if (std::find(_mistakes.begin(), _mistakes.end(), mistake) == _mistakes.end())
        _mistakes.push_back(mistake);
}

void TextFile::ThrowMistakes() {
    if (_mistakes.empty()) return;
    std::vector<Mistake> mistakes = std::exchange(_mistakes, {});
    SortBy(mistakes, [](const Mistake& mistake) { return mistake.line; });
    std::string message;
    for (const Mistake& mistake : mistakes) {
        if (!message.empty()) message += "\n";
        message += _path + ":" + ToText(mistake.line) + ": " + mistake.what;
    }
    throw AssetError(message);
}

std::string DidYouMean(std::string_view wrong, const std::vector<std::string_view>& known) {
    std::string_view best;
    size_t least = 1 + wrong.size() / 3;  // more changes than this make it a different word
    const std::string lower = ToLower(wrong);
    for (const std::string_view name : known) {
        const size_t distance = Distance(lower, ToLower(name));
        if (distance > least || (distance == least && !best.empty())) continue;
        least = distance;
        best = name;
    }
    return best.empty() ? std::string() : "; did you mean '" + std::string(best) + "'?";
}

}  // namespace Engine
