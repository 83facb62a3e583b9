#pragma once

#include "foundation/localization/csv_reader.h"
#include "runtime/dictionary.h"

#include <filesystem>

namespace Nuvo {

/// The translations of every language, and which language is current.
///
/// A sheet's first row names its columns: `Key,French [fr],Brazilian Portuguese [pt-BR]`. A name
/// that begins with "#" is a disabled language, which is loaded but not offered. Each further row
/// holds an English text and its translations; an empty cell says nothing. A heading that names no
/// language, and a translation with a placeholder that its English text lacks, are logged and left out.
class TranslationCatalog {
public:
    /// The game's catalogue, read from `data/localization/translations.csv` on first use.
    static TranslationCatalog& Instance();

    /// Without any language, and with the fault in the log, if the sheet cannot be read.
    static TranslationCatalog Load(const std::filesystem::path& sheet);

    const std::string& CurrentLanguageCode() const { return currentCode; }
    void SetCurrentLanguageCode(std::string code) { currentCode = std::move(code); }

    /// Whether the current language writes no spaces between its words.
    bool HasJoinedWords() const;

    /// Empty for an unknown code. A code without a column of its own takes its language's: "fr-CA" finds "fr".
    std::string GetLanguageName(std::string_view code) const;
    std::vector<std::string> GetEnabledLanguageCodes() const;
    /// That of the enabled language which such a player reads; empty without one.
    std::string FindEnabledLanguageCode(std::string_view code) const;

    /// In the current language; empty without one.
    std::string GetTranslation(std::string_view term) const;

    /// Adds a sheet's languages and terms over those present.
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
    /// By code in lower case.
    Dictionary<std::string, Language> languages;
};

} // namespace Nuvo
