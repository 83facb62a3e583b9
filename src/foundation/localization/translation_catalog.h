#pragma once

#include "foundation/localization/csv_reader.h"
#include "runtime/dictionary.h"

#include <filesystem>

namespace Nuvo {

/// The translations into all languages, and the current language. The translations are read from a sheet of
/// comma-separated values.
///
/// The first row of the sheet has the names of the languages, as in `Key,French [fr],Brazilian Portuguese [pt-BR]`. If
/// a name begins with "#", the language is loaded, but players can't choose it. Every other row contains an English
/// text and its translations. A cell is empty if there is no translation.
///
/// Columns without a valid language are logged and left out. So are translations with a placeholder that the English
/// text doesn't have.
class TranslationCatalog {
public:
    /// Returns the catalogue of the game. It is read from `data/localization/translations.csv` when it is first needed.
    static TranslationCatalog& Instance();

    /// Reads a catalogue from a file. If this fails, logs the error and returns a catalogue without any languages.
    static TranslationCatalog Load(const std::filesystem::path& translationFile);

    const std::string& CurrentLanguageCode() const { return currentCode; }
    void SetCurrentLanguageCode(std::string code) { currentCode = std::move(code); }

    /// Whether the current language writes no spaces between words.
    bool HasJoinedWords() const;

    /// Returns the name of a language, or an empty text if the code is unknown. If the sheet of translations lacks this
    /// code, the same language of another region is used. For example, "fr-CA" finds "fr".
    std::string GetLanguageName(std::string_view code) const;
    std::vector<std::string> GetEnabledLanguageCodes() const;
    /// Returns the code that the sheet of translations has for a language. This can be the code of another region, such
    /// as "fr" for "fr-CA". Returns an empty text if the sheet lacks the language, or if players can't choose it.
    std::string FindEnabledLanguageCode(std::string_view code) const;

    /// Returns the translation into the current language, or an empty text if there is none.
    std::string GetTranslation(std::string_view term) const;

    /// Adds the languages and translations of a sheet. If a text already has a translation, the new one replaces it.
    void Merge(const std::vector<CsvRow>& rows);

private:
    struct Language {
        std::string code;
        std::string name;
        bool enabled = true;
        Dictionary<std::string, std::string> translations;
    };

    static std::optional<Language> ReadHeading(const std::string& heading);
    const Language* FindLanguage(std::string_view code) const;

    std::string currentCode = "en";
    /// The keys are language codes in lower case.
    Dictionary<std::string, Language> languages;
};

} // namespace Nuvo
