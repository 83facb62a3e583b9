#pragma once

#include "runtime/fields_fwd.h"
#include "runtime/format.h"

namespace Nuvo {

/// A text for the player, which is written in English and shown in the current language. If there is no translation, it
/// is shown in English. It can also be a pattern for `Format`.
class LocalizedString {
public:
    LocalizedString() = default;
    LocalizedString(const char* sourceText) : sourceText(sourceText) {}
    LocalizedString(std::string sourceText) : sourceText(std::move(sourceText)) {}

    const std::string& SourceText() const { return sourceText; }
    bool IsEmpty() const { return sourceText.empty(); }
    bool IsTranslated() const { return !translatedText.empty(); }

    /// Returns the text in the current language. The translation is looked up only once, so the result stays the same
    /// if the language changes later.
    std::string ToString() const;

    /// Returns the text in the current language, but doesn't store the translation as `ToString` does. If `ToString`
    /// was called before, returns the stored translation.
    operator std::string() const { return LocalizedString(*this).ToString(); }

    static void Describe(Fields<LocalizedString>& fields);

    // These overloads of `Format` are templates, so that only a `LocalizedString` selects them. Otherwise, a plain text
    // could be converted into a `LocalizedString`, and would then be translated.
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
