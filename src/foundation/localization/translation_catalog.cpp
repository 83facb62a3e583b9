#include "foundation/localization/translation_catalog.h"

#include "runtime/files.h"
#include "runtime/format.h"
#include "runtime/hash_set.h"
#include "runtime/regex.h"
#include "runtime/text.h"

namespace Nuvo {
namespace {

std::string WithoutRegion(std::string_view code) {
    return ToLower(code.substr(0, code.find('-')));
}

} // namespace

TranslationCatalog& TranslationCatalog::Instance() {
    static TranslationCatalog instance = [] {
        TranslationCatalog shipped;
        shipped.Merge(CsvReader(ReadFile(ShippedDataFolder() / "localization/translations.csv")).ReadAll());
        return shipped;
    }();
    return instance;
}

bool TranslationCatalog::HasJoinedWords() const {
    static const HashSet<std::string> joined{"ja", "km", "lo", "my", "th", "zh"};
    return joined.Contains(WithoutRegion(currentCode));
}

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

std::string TranslationCatalog::GetTranslation(std::string_view term) const {
    const Language* language = FindLanguage(currentCode);
    return language ? language->translations.Get(term) : "";
}

void TranslationCatalog::Merge(const std::vector<CsvRow>& rows) {
    std::vector<Language> headings;
    for (size_t column = 1; !rows.empty() && column < rows[0].size(); ++column)
        headings.push_back(ParseHeading(rows[0][column]));

    for (size_t column = 1; const Language& heading : headings) {
        const std::string key = ToLower(heading.code);
        languages.TryAdd(key, heading);
        Language& language = languages.At(key);
        for (const CsvRow& row : std::span(rows).subspan(1)) {
            if (column < row.size() && !row[column].empty())
                language.translations.Set(row[0], row[column]);
        }
        ++column;
    }
}

TranslationCatalog::Language TranslationCatalog::ParseHeading(const std::string& heading) {
    static const Regex pattern(R"(^(#?)\s*([^\[]+?)\s*\[([A-Za-z0-9\-]+)\]$)");
    const std::optional<RegexMatch> match = pattern.Match(Trim(heading));
    if (!match)
        throw DataError(Format("line 1: expected a language such as 'French [fr]', found '{0}'", heading));
    return {.code = match->Group(3), .name = match->Group(2), .enabled = match->Group(1).empty()};
}

const TranslationCatalog::Language* TranslationCatalog::FindLanguage(std::string_view code) const {
    const std::string general = WithoutRegion(code);
    for (const std::string& key : {ToLower(code), general}) {
        if (const Language* language = languages.Find(key))
            return language;
    }
    for (const auto& [key, language] : languages) {
        if (WithoutRegion(key) == general)
            return &language;
    }
    return nullptr;
}

} // namespace Nuvo
