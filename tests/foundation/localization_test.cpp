#include "foundation/localization/localization_service.h"
#include "foundation/localization/localized_string.h"
#include "runtime/fields.h"
#include "runtime/files.h"
#include "tests/foundation/scoped_language.h"
#include "tests/support/log_capture.h"
#include "tests/support/temp_folder.h"

#include <gmock/gmock.h>

namespace Nuvo {
namespace {

using testing::_;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::ThrowsMessage;

constexpr const char* sheet = "Key,German [de],Brazilian [pt-BR],#Japanese [ja]\n"
                              "Okay,Gut,Certo\n"
                              "{0} left,Noch {0}\n";

TEST(CsvReader, ReadsQuotedColumnsAndSkipsEmptyLines) {
    EXPECT_THAT(CsvReader("\uFEFFa,,\r\n\r\n\"b,\n\"\"c\"\"\",d").ReadAll(),
                ElementsAre(CsvRow{"a", "", ""}, CsvRow{"b,\n\"c\"", "d"}));
    EXPECT_THAT([] { CsvReader("a\n\"b\nc").ReadAll(); }, ThrowsMessage<DataError>(HasSubstr("line 2")));
}

TEST(LocalizationService, SwitchesOnlyToKnownLanguages) {
    const ScopedLanguage language("de-AT", sheet);
    EXPECT_THAT(LocalizationService::GetAvailableLanguageCodes(), ElementsAre("en", "de", "pt-BR"));
    EXPECT_FALSE(LocalizationService::SetLanguageCode("fr"));
    EXPECT_EQ(LocalizationService::CurrentCultureInfo().Name(), "de-AT");
    EXPECT_EQ(LocalizationService::GetTranslation("Okay"), "Gut");

    EXPECT_TRUE(LocalizationService::SetLanguageCode("pt"));
    EXPECT_EQ(LocalizationService::CurrentCultureInfo().Name(), "pt-BR");
    EXPECT_EQ(LocalizationService::GetTranslation("Okay"), "Certo");
}

TEST(LocalizationService, MergesGoodSheetsAndNothingOfBadOnes) {
    const ScopedLanguage language("de", sheet);
    LocalizationService::AddTranslations("Key,German [de]\nOkay,Prima\n{0} left,");
    EXPECT_THROW(LocalizationService::AddTranslations("Key,German [de]\nOkay,Nein\n\"open"), DataError);
    EXPECT_EQ(LocalizationService::GetTranslation("Okay"), "Prima");
    EXPECT_EQ(LocalizationService::GetTranslation("{0} left"), "Noch {0}");
}

TEST(LocalizationService, ChoosesTheFirstLanguageThatIsOffered) {
    const ScopedLanguage language("en", sheet);
    LocalizationService::ChooseLanguage({"", "fr-FR", "ja"});
    EXPECT_EQ(LocalizationService::CurrentLanguageCode(), "en");
    LocalizationService::ChooseLanguage({"fr", "pt-PT", "de"});
    EXPECT_EQ(LocalizationService::CurrentLanguageCode(), "pt-BR");
}

TEST(TranslationCatalog, ASlipCostsOnlyWhatItSpoils) {
    LogCapture log;
    const ScopedLanguage language("de", "Key,French,Elvish [xx],German [de]\n"
                                        "Okay,Bien,Mae,Gut\n"
                                        "{0} left,,,Noch {1}\n"
                                        "{0} of {1},,,{0 von {1}\n"
                                        "{0:n0} more,,,Mehr\n");
    EXPECT_THAT(log.TakeErrors(), ElementsAre(HasSubstr("'French'"), HasSubstr("'Elvish [xx]'"), HasSubstr("Noch {1}"),
                                              HasSubstr("{0 von {1}")));
    EXPECT_FALSE(LocalizationService::SetLanguageCode("xx"));
    EXPECT_EQ(Format(LocalizedString("{0} left"), 5), "5 left");
    EXPECT_EQ(Format(LocalizedString("{0} of {1}"), 1, 2), "1 of 2");
    EXPECT_EQ(Format(LocalizedString("{0:n0} more"), 1), "Mehr");
    EXPECT_EQ(std::string(LocalizedString("Okay")), "Gut");
}

TEST(TranslationCatalog, AnUnreadableSheetIsLoggedAndHasNoLanguages) {
    const TempFolder folder;
    const std::filesystem::path file = folder.Path() / "translations.csv";
    LogCapture log;
    EXPECT_THAT(TranslationCatalog::Load(file).GetEnabledLanguageCodes(), IsEmpty());
    WriteFileAtomically(file, "Key,German [de]\nOkay,\"Gut");
    EXPECT_THAT(TranslationCatalog::Load(file).GetEnabledLanguageCodes(), IsEmpty());
    EXPECT_THAT(log.TakeErrors(),
                ElementsAre(HasSubstr("translations.csv"), HasSubstr("Cannot read"), _, HasSubstr("line 2")));
}

TEST(LocalizationService, DerivesANumberFormatFromASample) {
    const std::tuple<const char*, float, const char*> cases[] = {
        {"1,234.56", 1234.56f, "2|.|,"},
        {" 1.234,56 ", 1234.56f, "2|,|."},
        {"1 234,56", 1234.56f, "2|,| "},
        {"1\u00A0234,5", 1234.5f, "1|,|\u00A0"},
        {"1.234", 1234, "0|.|\u2009"},
        {"0,99", 0.99f, "2|,|\u2009"},
        {"", 1, "2|.|,"},
        {"5", 0, "2|.|,"},
        {"5", 0.005f, "3|.|,"},
        {"99.999.999.999", 1, "2|.|,"},
    };
    for (const auto& [sample, value, expected] : cases) {
        const NumberFormat format = LocalizationService::ParseNumberFormat(sample, value);
        EXPECT_EQ(Format("{0}|{1}|{2}", format.numberDecimalDigits, format.numberDecimalSeparator,
                         format.numberGroupSeparator),
                  expected)
            << sample;
    }
}

TEST(LocalizedString, OnlyToStringKeepsItsOutcome) {
    const LocalizedString asked = "Okay", converted = "Okay";
    EXPECT_EQ(asked.ToString(), "Okay");
    EXPECT_EQ(std::string(converted), "Okay");

    const ScopedLanguage language("de", sheet);
    EXPECT_EQ(asked.ToString(), "Okay");
    EXPECT_EQ(Value(converted), "Gut");
    EXPECT_FALSE(converted.IsTranslated());
    EXPECT_EQ(LocalizedString("Untranslated").ToString(), "Untranslated");
}

TEST(LocalizedString, IsAPatternAnArgumentAndEnglishInData) {
    const ScopedLanguage language("de", sheet);
    const auto text = FromJson<LocalizedString>(R"("Okay")");
    EXPECT_EQ(Format("{0}!", text), "Gut!");
    EXPECT_EQ(Format(LocalizedString("{0} left"), text), "Noch Gut");
    EXPECT_EQ(ToJson(text), R"("Okay")");
}

} // namespace
} // namespace Nuvo
