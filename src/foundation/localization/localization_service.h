#pragma once

#include "runtime/culture.h"

#include <vector>

namespace Nuvo {

/// The current language with its translations and number formats. Texts are written in English, and each English text
/// is also the key of its translation.
class LocalizationService {
public:
    static constexpr const char* DEFAULT_LANGUAGE_CODE = "en";
    static constexpr const char* SPACE = " ";
    static constexpr const char* THIN_SPACE = "\u2009";

    static std::string CurrentLanguageCode();

    /// Sets the current language. Returns false, without changing anything, if the code is unknown.
    static bool SetLanguageCode(std::string_view languageCode);

    /// Sets the current language to the first one in `preferredCodes` that players can choose. If there is none, the
    /// language stays the same.
    static void ChooseLanguage(const std::vector<std::string>& preferredCodes);

    /// Returns the number and date formats of the current language. The reference is valid until the language is set
    /// again. A change to this object affects all callers.
    static Culture& CurrentCultureInfo();

    /// Returns a space, or an empty text if the current language writes no spaces between words.
    static std::string WordSeparator();

    /// Whether texts are translated. False if the current language is "en", because all texts are written in English.
    static bool IsEnabled();
    static bool IsDefault(std::string_view languageCode);

    static std::vector<std::string> GetAvailableLanguageCodes();
    /// Returns the name of the language, or an empty text if the code is unknown.
    static std::string GetLanguageName(std::string_view languageCode);

    static std::string GetLocalizationKey(std::string_view sourceText) { return std::string(sourceText); }
    /// Returns the text in the current language, or an empty text if there is no translation.
    static std::string GetTranslation(std::string_view sourceText);

    /// Adds translations from a text in the format of `TranslationCatalog`. If the text can't be read, throws
    /// `DataError` and adds nothing.
    static void AddTranslations(std::string_view csvString);

    /// Finds out how the app store formats numbers, so that callers can format other prices in the same way. `input` is
    /// the store's text for the price `expectedOutput`, without the currency. Separators that `input` doesn't contain
    /// are those of the current language. If the separators for decimals and thousands would then be the same, the one
    /// for thousands is a thin space.
    static NumberFormat ParseNumberFormat(std::string_view input, float expectedOutput);
};

} // namespace Nuvo
