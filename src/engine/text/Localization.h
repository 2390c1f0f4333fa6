#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/runtime/Event.h"
#include "engine/scene/SceneObject.h"

namespace Engine {

/// The texts that players see, in each language. assets/texts/LANGUAGE.yaml contains them by term.
///
///     Common:
///       Ok: OK           # the term Common.Ok
///
/// Texts that a language lacks are shown in English. Look-ups use the current language, which can change
/// while the game runs.
class Localization {
  public:
    /// Returns the languages that have a table, by the names of their files, sorted.
    static std::vector<std::string> Languages();
    static const std::string& Language();
    /// Throws ResourceNotFoundError if the language has no table.
    static void SetLanguage(const std::string& language);
    /// Selects the first of the player's languages that has a table, if any. They are given as ISO 639 codes
    /// ("es"); each table has its own code as the term Language.Code.
    static void ChooseLanguage(const std::vector<std::string>& codes);
    /// Raised after each change, to update texts on the screen.
    static Event<>& LanguageChanged();

    /// Returns nullopt if the term has no text. `overrideLanguage` selects a language other than the current
    /// one. The other arguments have no effect: none of our languages is written from right to left, and
    /// callers fill in parameters themselves.
    static std::optional<std::string> Find(const std::string& term, bool fixForRightToLeft = true,
                                           int maxLineLengthForRightToLeft = 0,
                                           bool ignoreRightToLeftNumbers = true, bool applyParameters = false,
                                           const Ref<SceneObject>& localParametersRoot = nullptr,
                                           const std::optional<std::string>& overrideLanguage = std::nullopt);
};

}  // namespace Engine
