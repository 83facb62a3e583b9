#pragma once

#include "foundation/localization/translation_catalog.h"

namespace Nuvo {

/// Adds translations in the CSV format, and switches to a language. The destructor undoes both.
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
