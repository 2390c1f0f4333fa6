#pragma once

#include <vector>

#include "engine/runtime/Enum.h"
#include "engine/runtime/Error.h"

namespace Vornhelm::Brannic {

/// Base class of most converters between the backend's messages and the client's records:
/// `class GameRoomConverter : public ProtoConverter<GameRoomConverter>` has a static ToModel and, if the game
/// sends the record, a static ToProto.
template <class Self>
class ProtoConverter {
  public:
    template <class Messages>
    static auto ToModelList(const Messages& messages) {
        std::vector<decltype(Self::ToModel(*messages.begin()))> models;
        models.reserve(size_t(messages.size()));
        for (const auto& message : messages) models.push_back(Self::ToModel(message));
        return models;
    }
    template <class Models>
    static auto ToProtoList(const Models& models) {
        std::vector<decltype(Self::ToProto(*models.begin()))> messages;
        messages.reserve(models.size());
        for (const auto& model : models) messages.push_back(Self::ToProto(model));
        return messages;
    }
};

/// Maps between an enumeration of the backend and the client's own. Their members have the same numbers.
/// Throws KeyNotFoundError for a number that the client does not know.
template <class TProto, class TModel>
class EnumMapper {
  public:
    static TModel ToModel(TProto value) {
        for (const TModel known : Engine::EnumValues<TModel>()) {
            if (std::int32_t(known) == std::int32_t(value)) return known;
        }
        throw Engine::KeyNotFoundError("the backend sent the unknown value " +
                                       std::to_string(std::int32_t(value)));
    }
    static TProto ToProto(TModel value) { return TProto(std::int32_t(ToModel(TProto(std::int32_t(value))))); }

    static std::vector<TModel> ToModelArray(const std::vector<TProto>& values) {
        std::vector<TModel> mapped;
        for (const TProto value : values) mapped.push_back(ToModel(value));
        return mapped;
    }
    static std::vector<TProto> ToProtoArray(const std::vector<TModel>& values) {
        std::vector<TProto> mapped;
        for (const TModel value : values) mapped.push_back(ToProto(value));
        return mapped;
    }
};

}  // namespace Vornhelm::Brannic
