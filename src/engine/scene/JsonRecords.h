#pragma once

#include "engine/data/Json.h"
#include "engine/scene/Type.h"

/// Records as JSON, by the table of their type's fields:
///
///     std::string text = ToJson(settings).Write();
///     auto settings = FromJson<GameSettings>(Json::Parse(text));

namespace Engine {

/// One member for each field, in order; enumerations as numbers. There is no null: a missing record is
/// written with zeros in all of its fields, missing text as empty text. References cannot be written.
Json RecordToJson(const Type& type, const void* record);

/// Fields without a member keep their values, members without a field are passed over. A member of another
/// kind than its field raises an error.
void RecordFromJson(const Json& json, const Type& type, void* record);

template <class Record>
Json ToJson(const Record& record) {
    return RecordToJson(Record::StaticType(), &record);
}

/// A new record.
template <class Record>
Record FromJson(const Json& json) {
    Record record;
    RecordFromJson(json, Record::StaticType(), &record);
    return record;
}

}  // namespace Engine
