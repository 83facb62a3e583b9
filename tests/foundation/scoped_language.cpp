/*
 * Puts a language into the shared catalogue for one scope; the member copies the catalogue before
 * the constructor body changes it, so the destructor can put it back.
 */
#include "tests/foundation/scoped_language.h"

#include "foundation/localization/localization_service.h"

#include <gtest/gtest.h>

namespace Nuvo {

ScopedLanguage::ScopedLanguage(std::string_view languageCode, std::string_view csv) {
    LocalizationService::AddTranslations(csv);
    EXPECT_TRUE(LocalizationService::SetLanguageCode(languageCode));
}

ScopedLanguage::~ScopedLanguage() {
    TranslationCatalog::Instance() = previous;
    LocalizationService::SetLanguageCode(previous.CurrentLanguageCode());
}

} // namespace Nuvo
