#pragma once

#include "runtime/fields_fwd.h"
#include "runtime/format.h"

namespace Nuvo {

/// A text for the player, written in English and shown in the current language; without a
/// translation, in English. It serves as a pattern of `Format`, and in data it is its English text.
class LocalizedString {
public:
    LocalizedString() = default;
    LocalizedString(const char* sourceText) : sourceText(sourceText) {}
    LocalizedString(std::string sourceText) : sourceText(std::move(sourceText)) {}

    const std::string& SourceText() const { return sourceText; }
    bool IsEmpty() const { return sourceText.empty(); }
    bool IsTranslated() const { return !translatedText.empty(); }

    /// Translates on the first call and keeps the outcome, whatever the language is later.
    std::string ToString() const;

    /// Keeps nothing, so a value that is only ever converted follows the language.
    operator std::string() const { return LocalizedString(*this).ToString(); }

    static void Describe(Fields<LocalizedString>& fields);

    // Templates, so that a plain pattern is never converted to one of these on its way to `Format`.
    template <std::same_as<LocalizedString> Pattern, class... Args>
    friend std::string Format(const Pattern& pattern, const Args&... arguments) {
        return Engine::Format(std::string(pattern), arguments...);
    }

    template <std::same_as<LocalizedString> Pattern, class... Args>
    friend std::string Format(const Culture& culture, const Pattern& pattern, const Args&... arguments) {
        return Engine::Format(culture, std::string(pattern), arguments...);
    }

private:
    std::string sourceText;
    mutable std::string translatedText;
    mutable bool translationAttempted = false;
};

} // namespace Nuvo
