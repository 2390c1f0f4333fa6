#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/runtime/Event.h"
#include "engine/scene/SceneObject.h"

namespace Engine {

/// The texts that players see, in each language: assets/texts/LANGUAGE.yaml holds them by their terms.
///
///     Common:
///       Ok: OK           # the term Common.Ok
///
/// What a language lacks is read in English.
/// Every look-up goes to the current language, which can change while the game runs.
class Localization {
  public:
    /// The languages that have a table, by the names of their files, sorted.
    static std::vector<std::string> Languages();
    static const std::string& Language();
    /// ResourceNotFoundError when it has no table.
    static void SetLanguage(const std::string& language);
    /// Takes the first of the player's languages that has a table, if any. They come as codes of ISO 639
    /// ("es"); each table says its own as the term Language.Code.
    static void ChooseLanguage(const std::vector<std::string>& codes);
    /// Raised after each change, for texts that are on the screen.
    static Event<>& LanguageChanged();

    /// None when the term has no text. The other arguments are for scripts that run from right to left and
    /// for texts with parameters of their own; no language or text of ours needs them, and they change
    /// nothing. `overrideLanguage` asks another language than the current one.
    static std::optional<std::string> Find(const std::string& term, bool fixForRightToLeft = true,
                                           int maxLineLengthForRightToLeft = 0,
                                           bool ignoreRightToLeftNumbers = true, bool applyParameters = false,
                                           const Ref<SceneObject>& localParametersRoot = nullptr,
                                           const std::optional<std::string>& overrideLanguage = std::nullopt);
};

}  // namespace Engine
