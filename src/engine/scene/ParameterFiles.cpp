#include "engine/scene/ParameterFiles.h"

#include "engine/data/Files.h"
#include "engine/runtime/Text.h"
#include "engine/scene/Assets.h"
#include "engine/scene/FieldReader.h"

namespace Engine {
namespace {

// Longer chains of `use` or `like` are treated as circular.
constexpr int MaxNesting = 20;

/// Whether a line starts with the word. Checking this first is cheaper than parsing files with other content.
bool HasLine(std::string_view text, std::string_view word) {
    for (size_t at = text.find(word); at != text.npos; at = text.find(word, at + 1)) {
        if (at == 0 || text[at - 1] == '\n') return true;
    }
    return false;
}

bool IsForReader(const TextValue& item) {
    return item.key != "type" && item.key != "use" && item.key != "assets" && item.key != "like";
}

std::string NameOf(const std::string& path) {
    return path.substr(path.rfind('/') + 1);
}

}  // namespace

const TextValue* ParameterFiles::Source::Find(std::string_view name) const {
    const TextValue* const found = own->Find(name);
    return found || !shared ? found : shared->Find(name);
}

TextFile* ParameterFiles::Open(const std::string& path) {
    const auto known = _files.find(path);
    if (known != _files.end()) return known->second.get();

    std::unique_ptr<TextFile> file;
    const std::string name = Assets::Folder() + "/" + path + ".yaml";
    if (const std::optional<Bytes> content = ReadFile(name)) {
        const std::string_view text = AsText(*content);
        if (HasLine(text, "type:") || HasLine(text, "assets:")) {
            file = std::make_unique<TextFile>(name, text);
            file->ThrowMistakes();
        }
    }
    return (_files[path] = std::move(file)).get();
}

std::optional<ParameterFiles::Source> ParameterFiles::Find(const std::string& path) {
    if (const auto source = FindHere(path)) return source;
    const auto other = FallbackPath(path);
    return other ? Find(*other) : std::nullopt;
}

std::optional<std::string> ParameterFiles::FallbackPath(const std::string& path, int depth) {
    for (size_t slash = path.rfind('/'); slash != path.npos && slash > 0;
         slash = path.rfind('/', slash - 1)) {
        const std::string folder = path.substr(0, slash);
        TextFile* const file = Open(folder);
        const TextValue* const like = file ? file->Root().Find("like") : nullptr;
        if (!like) continue;
        const auto refuse = [&](const std::string& mistake) {
            file->AddMistake(*like, mistake);
            file->ThrowMistakes();
        };
        if (!Open(like->text)) refuse("like: there is no file '" + like->text + "'");
        if (depth == MaxNesting) refuse("like: '" + folder + "' leads back to itself");
        std::string name = path.substr(slash + 1);
        if (name.starts_with(NameOf(folder))) {
            name.replace(0, NameOf(folder).size(), NameOf(like->text));
        }
        const std::string other = like->text + "/" + name;
        FallbackPath(other, depth + 1);  // throws if the chain is circular
        return other;
    }
    return std::nullopt;
}

std::optional<ParameterFiles::Source> ParameterFiles::FindHere(const std::string& path) {
    TextFile* const file = Open(path);
    if (file && !file->Root().Find("assets")) return Source{file, &file->Root(), nullptr};

    for (size_t slash = path.rfind('/'); slash != path.npos && slash > 0;
         slash = path.rfind('/', slash - 1)) {
        TextFile* const folder = Open(path.substr(0, slash));
        const TextValue* const assets = folder ? folder->Root().Find("assets") : nullptr;
        const TextValue* const own = assets ? assets->Find(path.substr(slash + 1)) : nullptr;
        if (own) return Source{folder, own, &folder->Root()};
    }
    return std::nullopt;
}

std::vector<std::string> ParameterFiles::NamesIn(const std::string& path) {
    std::vector<std::string> names;
    const TextFile* const file = Open(path);
    const TextValue* const assets = file ? file->Root().Find("assets") : nullptr;
    if (!assets) return names;
    for (const TextValue& item : assets->items) names.push_back(item.key);
    return names;
}

const Type* ParameterFiles::TypeOf(const Source& source, int depth) {
    if (const TextValue* const name = source.Find("type")) {
        const Type* const type = Type::Find(name->text);
        if (type && type->GetKind() == Type::Kind::Asset && !type->IsAbstract()) return type;
        std::vector<std::string_view> known;
        for (const Type* other : Type::All()) {
            if (other->GetKind() == Type::Kind::Asset && !other->IsAbstract()) known.push_back(other->Name());
        }
        source.file->AddMistake(
            *name, "there is no kind of asset called '" + name->text + "'" + DidYouMean(name->text, known));
    } else if (const TextValue* const use = source.Find("use"); use && depth < MaxNesting) {
        if (const auto used = Find(use->text)) return TypeOf(*used, depth + 1);
    }
    return nullptr;
}

void ParameterFiles::Apply(const Source& source, const Type& type, void* object, const std::string& name,
                           int depth) {
    FieldReader reader(*source.file);
    reader.SetOwnName(name);
    for (const TextValue* part : {source.shared, source.own}) {
        if (!part) continue;
        if (const TextValue* const use = part->Find("use")) {
            const auto used = Find(use->text);
            if (!used) {
                source.file->AddMistake(*use, "there are no parameters '" + use->text + "'");
            } else if (depth == MaxNesting) {
                source.file->AddMistake(*use, "'" + use->text + "' uses itself");
            } else {
                Apply(*used, type, object, name, depth + 1);
            }
        }
        if (part->kind == TextValue::Kind::Map) {
            for (const TextValue& item : part->items) {
                if (IsForReader(item)) reader.ReadMember(type, object, item);
            }
        } else {
            reader.ReadFields(type, object, *part);
        }
    }
    source.file->ThrowMistakes();
}

std::shared_ptr<Asset> ParameterFiles::Read(const std::string& path, const Type& wanted) {
    const std::optional<Source> source = Find(path);
    if (!source) return nullptr;
    const Type* const type = TypeOf(*source);
    source->file->ThrowMistakes();
    if (!type || !type->IsA(wanted)) return nullptr;

    std::shared_ptr<Asset> asset(static_cast<Asset*>(type->Create()));
    Apply(*source, *type, dynamic_cast<void*>(asset.get()), NameOf(path));
    return asset;
}

}  // namespace Engine
