/*
 * Keeps the translations of all languages in one table and answers lookups in it. The table is
 * filled from CSV rows: the first row has the headings, the first column has the English texts
 * that serve as keys, and each further column is a language. `Instance` loads the shipped file on
 * first use, and later calls of `Merge` add to the same table. Languages are stored under their
 * lowercase code, and lookups by code go through `FindLanguage`, which also accepts a related
 * region.
 */
#include "foundation/localization/translation_catalog.h"

#include "foundation/logging/logging.h"
#include "runtime/files.h"
#include "runtime/hash_set.h"
#include "runtime/regex.h"
#include "runtime/text.h"

#include <algorithm>

namespace Nuvo {
namespace {

// "pt-BR" becomes "pt". Without a hyphen, `find` returns `npos`, and `substr` then keeps the whole
// code.
std::string ToLowerWithoutRegion(std::string_view code) {
    return ToLower(code.substr(0, code.find('-')));
}

bool IsLanguageCode(const std::string& code) {
    try {
        Culture::ForLanguage(code);
        return true;
    } catch (const ArgumentError&) {
        return false;
    }
}

/// Returns all placeholders of a text, such as "{0}". Braces without a partner are also in the result.
HashSet<std::string> PlaceholdersOf(const std::string& text) {
    // A format belongs to its placeholder, so "{1:D2}" and "{1}" count as different. The second
    // alternative finds single braces: a translation "{0" yields "{", which isn't among the
    // placeholders of "{0} days", so it is rejected.
    static const Regex pattern(R"(\{[^{}]*\}|[{}])");
    HashSet<std::string> placeholders;
    for (const RegexMatch& match : pattern.Matches(text))
        placeholders.Add(match.Text());
    return placeholders;
}

/// Whether the English text contains all placeholders of its translation. If the translation has any other, `Format`
/// could throw.
bool HasOnlyKnownPlaceholders(const std::string& translation, const std::string& english) {
    // A translation may leave out placeholders, but not add any. Without braces there is nothing
    // to compare.
    return translation.find_first_of("{}") == std::string::npos ||
           std::ranges::all_of(PlaceholdersOf(translation), [known = PlaceholdersOf(english)](const std::string& name) {
               return known.Contains(name);
           });
}

} // namespace

TranslationCatalog& TranslationCatalog::Instance() {
    static TranslationCatalog instance = Load(ShippedDataFolder() / "localization/translations.csv");
    return instance;
}

TranslationCatalog TranslationCatalog::Load(const std::filesystem::path& translationFile) {
    TranslationCatalog catalog;
    try {
        // The whole file is read before the merge begins, so a file that can't be read leaves the
        // catalogue empty. `SetLanguageCode` then rejects every code until a later merge adds
        // languages.
        catalog.Merge(CsvReader(ReadFile(translationFile)).ReadAll());
    } catch (const Error& error) {
        Logging::LogException(error, "{0}: all texts stay in English", translationFile.filename().string());
    }
    return catalog;
}

bool TranslationCatalog::HasJoinedWords() const {
    static const HashSet<std::string> languagesWithoutSpaces{"ja", "km", "lo", "my", "th", "zh"};
    return languagesWithoutSpaces.Contains(ToLowerWithoutRegion(currentCode));
}

// Doesn't check `enabled`, so `SetLanguageCode` also accepts a disabled language.
std::string TranslationCatalog::GetLanguageName(std::string_view code) const {
    const Language* language = FindLanguage(code);
    return language ? language->name : "";
}

std::vector<std::string> TranslationCatalog::GetEnabledLanguageCodes() const {
    std::vector<std::string> codes;
    for (const auto& [key, language] : languages) {
        if (language.enabled)
            codes.push_back(language.code);
    }
    return codes;
}

// Returns the code as the catalogue writes it, which can differ from the requested one: "pt-PT"
// may give "pt-BR".
std::string TranslationCatalog::FindEnabledLanguageCode(std::string_view code) const {
    const Language* language = FindLanguage(code);
    return language && language->enabled ? language->code : "";
}

std::string TranslationCatalog::GetTranslation(std::string_view term) const {
    const Language* language = FindLanguage(currentCode);
    return language ? language->translations.Get(term) : "";
}

void TranslationCatalog::Merge(const std::vector<CsvRow>& rows) {
    if (rows.empty())
        return;
    const CsvRow& headings = rows[0];
    for (size_t column = 1; column < headings.size(); ++column) {
        const std::optional<Language> heading = ReadHeading(headings[column]);
        if (!heading)
            continue;
        const std::string key = ToLower(heading->code);
        // A language that is already there keeps its name and its `enabled` flag, and only its
        // translations are extended.
        languages.TryAdd(key, *heading);
        Language& language = languages.At(key);
        for (const CsvRow& row : std::span(rows).subspan(1)) {
            // Rows can be shorter than the headings. An empty cell leaves an earlier translation
            // in place. As `column` is at least 1, a row that passes this test also has the
            // English text in `row[0]`.
            if (column >= row.size() || row[column].empty())
                continue;
            const std::string& english = row[0];
            const std::string& translation = row[column];
            if (HasOnlyKnownPlaceholders(translation, english))
                language.translations.Set(english, translation);
            else
                Logging::LogError("Left out, since its placeholders are not those of '{0}': the {1} '{2}'", english,
                                  language.name, translation);
        }
    }
}

std::optional<TranslationCatalog::Language> TranslationCatalog::ReadHeading(const std::string& heading) {
    // The groups are "#", the name and the code, as in "#Japanese [ja]". The "#" disables the language.
    static const Regex pattern(R"(^(#?)\s*([^\[]+?)\s*\[([A-Za-z0-9\-]+)\]$)");
    const std::optional<RegexMatch> match = pattern.Match(Trim(heading));
    // The pattern only checks which characters a code has. The culture must exist as well, because
    // `CurrentCultureInfo` later creates it from the current code.
    if (match && IsLanguageCode(match->Group(3)))
        return Language{.code = match->Group(3), .name = match->Group(2), .enabled = match->Group(1).empty()};
    Logging::LogError("Left out the translations under '{0}', which is no language such as 'French [fr]'", heading);
    return std::nullopt;
}

const TranslationCatalog::Language* TranslationCatalog::FindLanguage(std::string_view code) const {
    const std::string codeWithoutRegion = ToLowerWithoutRegion(code);
    // The exact code goes first, so that "pt-BR" prefers its own entry to a general "pt".
    for (const std::string& key : {ToLower(code), codeWithoutRegion}) {
        if (const Language* language = languages.Find(key))
            return language;
    }
    // The catalogue may only have the language of another region, such as "pt-BR" for "pt-PT".
    for (const auto& [key, language] : languages) {
        if (ToLowerWithoutRegion(key) == codeWithoutRegion)
            return &language;
    }
    return nullptr;
}

} // namespace Nuvo
