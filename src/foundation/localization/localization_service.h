#pragma once

#include "runtime/culture.h"

#include <vector>

namespace Nuvo {

/// The current language, its culture and its translations. Texts are written in English, and the
/// English text is the key of its translation.
class LocalizationService {
public:
    static constexpr const char* DEFAULT_LANGUAGE_CODE = "en";
    static constexpr const char* SPACE = " ";
    static constexpr const char* THIN_SPACE = "\u2009";

    static std::string CurrentLanguageCode();

    /// False, with nothing changed, for an unknown code.
    static bool SetLanguageCode(std::string_view languageCode);

    /// Takes the first of these that there are translations for, if any.
    static void ChooseLanguage(const std::vector<std::string>& preferredCodes);

    /// Shared by all callers, and valid until the language is set.
    static Culture& CurrentCultureInfo();

    /// A space, or nothing in a language that joins its words.
    static std::string WordSeparator();

    /// Whether texts are translated at all, which they are not in English.
    static bool IsEnabled();
    static bool IsDefault(std::string_view languageCode);

    static std::vector<std::string> GetAvailableLanguageCodes();
    /// Empty for an unknown code.
    static std::string GetLanguageName(std::string_view languageCode);

    static std::string GetLocalizationKey(std::string_view sourceText) { return std::string(sourceText); }
    /// Empty without a translation.
    static std::string GetTranslation(std::string_view sourceText);

    /// Merges a sheet as `TranslationCatalog` describes it. An unreadable one throws `DataError` and adds nothing.
    static void AddTranslations(std::string_view csvString);

    /// The number format in which `expectedOutput` reads as `input`, such as a price from the app
    /// store. Whatever cannot be told from the sample stays as the current culture has it.
    static NumberFormat ParseNumberFormat(std::string_view input, float expectedOutput);
};

} // namespace Nuvo
