#include "tarnwick/settings/game/FieldOfViewTypeField.h"

#include "tarnwick/ui/LocalizationTerms.h"

namespace Vornhelm::Tarnwick::Settings::Game {

FIELDS(FieldOfViewTypeField)

std::string FieldOfViewTypeField::TypeName(const FieldOfViewType& type) {
    using Terms = LocalizationTerms::GameSettings;
    switch (type) {
        case FieldOfViewType::Standard:
            return *Terms::Text1();
        case FieldOfViewType::Increased:
            return *Terms::Text2();
    }
    throw OutOfRangeError(Format("{0} is not a field of view", int(type)));
}

}  // namespace Vornhelm::Tarnwick::Settings::Game
