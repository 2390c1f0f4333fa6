#pragma once

#include "engine/data/Json.h"
#include "engine/scene/Type.h"

/// Converts records to and from JSON, using their type's table of fields:
///
///     std::string text = ToJson(settings).Write();
///     auto settings = FromJson<GameSettings>(Json::Parse(text));

namespace Engine {

/// Writes one member per field, in order; enumerations as numbers. Null is never written: missing text is
/// written as empty, and a missing record with zero or empty fields. References and curves cannot be written.
Json RecordToJson(const Type& type, const void* record);

/// Fields whose member is missing or null keep their values, and members without a field are ignored. Throws
/// if a member is of a different kind than its field.
void RecordFromJson(const Json& json, const Type& type, void* record);

template <class Record>
Json ToJson(const Record& record) {
    return RecordToJson(Record::StaticType(), &record);
}

template <class Record>
Record FromJson(const Json& json) {
    Record record;
    RecordFromJson(json, Record::StaticType(), &record);
    return record;
}

}  // namespace Engine
