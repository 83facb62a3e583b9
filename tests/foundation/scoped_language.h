#pragma once

#include "foundation/localization/translation_catalog.h"

namespace Nuvo {

/// Adds a sheet of translations and makes one of its languages current, for as long as it lives.
class ScopedLanguage {
public:
    ScopedLanguage(std::string_view languageCode, std::string_view csv);
    ScopedLanguage(const ScopedLanguage&) = delete;
    ScopedLanguage& operator=(const ScopedLanguage&) = delete;
    ~ScopedLanguage();

private:
    TranslationCatalog previous = TranslationCatalog::Instance();
};

} // namespace Nuvo
