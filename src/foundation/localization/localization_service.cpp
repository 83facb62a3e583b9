#include "foundation/localization/localization_service.h"

#include "foundation/localization/translation_catalog.h"
#include "runtime/numeric.h"
#include "runtime/regex.h"
#include "runtime/text.h"
#include "runtime/unicode.h"

namespace Nuvo {
namespace {

constexpr int maxDecimalDigits = 99;

std::optional<Culture> currentCultureInfo;

Culture MakeCulture(const std::string& languageCode) {
    Culture culture = languageCode.empty() ? Culture::Invariant() : Culture::ForLanguage(languageCode);
    NumberFormat& format = culture.numberFormat;
    if (format.numberGroupSeparator == LocalizationService::SPACE)
        format.numberGroupSeparator = LocalizationService::THIN_SPACE;
    return culture;
}

/// Finds out how many decimals `sample` has, and which separators it uses for decimals and for groups of digits. Stores
/// this in `format`. `sample` is the text for the number `value`. Separators that it doesn't contain stay unchanged.
void DeriveFromSample(NumberFormat& format, const std::string& sample, float value) {
    static const Regex nonNumericRegex(R"([^\d])");
    const std::optional<int32_t> digits = TryParse<int32_t>(nonNumericRegex.Replace(sample, ""));
    // The number of decimals follows from the digits and the value. For example, "12.50" has the digits 1250. This is
    // 100 times the value 12.5, so there are two decimals. It doesn't work without digits, or if the value is 0.
    if (!digits || value == 0)
        return;

    const int decimals = RoundToInt(std::log10(static_cast<float>(*digits) / value));
    if (decimals < 0 || decimals > maxDecimalDigits)
        return;
    format.numberDecimalDigits = decimals;

    int wholeLength = Utf16Length(sample);
    if (decimals > 0) {
        wholeLength -= decimals + 1;
        if (wholeLength < 0)
            return;
        format.numberDecimalSeparator = Utf16Substring(sample, wholeLength, 1);
    }
    if (const auto separator = nonNumericRegex.Match(Utf16Substring(sample, 0, wholeLength)))
        format.numberGroupSeparator = separator->Text();
}

} // namespace

std::string LocalizationService::CurrentLanguageCode() {
    return TranslationCatalog::Instance().CurrentLanguageCode();
}

bool LocalizationService::SetLanguageCode(std::string_view languageCode) {
    if (GetLanguageName(languageCode).empty())
        return false;
    TranslationCatalog::Instance().SetCurrentLanguageCode(std::string(languageCode));
    currentCultureInfo.reset();
    return true;
}

void LocalizationService::ChooseLanguage(const std::vector<std::string>& preferredCodes) {
    for (const std::string& preferred : preferredCodes) {
        const std::string offered = TranslationCatalog::Instance().FindEnabledLanguageCode(preferred);
        if (SetLanguageCode(offered))
            return;
    }
}

Culture& LocalizationService::CurrentCultureInfo() {
    if (!currentCultureInfo)
        currentCultureInfo = MakeCulture(CurrentLanguageCode());
    return *currentCultureInfo;
}

std::string LocalizationService::WordSeparator() {
    return TranslationCatalog::Instance().HasJoinedWords() ? "" : SPACE;
}

bool LocalizationService::IsEnabled() {
    return !IsDefault(CurrentLanguageCode());
}

bool LocalizationService::IsDefault(std::string_view languageCode) {
    return languageCode.empty() || languageCode == DEFAULT_LANGUAGE_CODE;
}

std::vector<std::string> LocalizationService::GetAvailableLanguageCodes() {
    return TranslationCatalog::Instance().GetEnabledLanguageCodes();
}

std::string LocalizationService::GetLanguageName(std::string_view languageCode) {
    return TranslationCatalog::Instance().GetLanguageName(languageCode);
}

std::string LocalizationService::GetTranslation(std::string_view sourceText) {
    return TranslationCatalog::Instance().GetTranslation(sourceText);
}

void LocalizationService::AddTranslations(std::string_view csvString) {
    TranslationCatalog::Instance().Merge(CsvReader(csvString).ReadAll());
}

NumberFormat LocalizationService::ParseNumberFormat(std::string_view input, float expectedOutput) {
    NumberFormat format = CurrentCultureInfo().numberFormat;
    DeriveFromSample(format, Trim(input), expectedOutput);
    if (format.numberGroupSeparator == format.numberDecimalSeparator)
        format.numberGroupSeparator = THIN_SPACE;
    return format;
}

} // namespace Nuvo
