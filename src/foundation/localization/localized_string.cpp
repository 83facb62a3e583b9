/*
 * Translates an English text on first use and keeps the result in the object, while data contains
 * only the English text.
 */
#include "foundation/localization/localized_string.h"

#include "foundation/localization/localization_service.h"
#include "runtime/fields.h"

namespace Nuvo {

std::string LocalizedString::ToString() const {
    if (!translationAttempted && !sourceText.empty() && LocalizationService::IsEnabled())
        translatedText = LocalizationService::GetTranslation(sourceText);
    // Set even if no lookup took place, so an object first shown in English stays English.
    translationAttempted = true;
    return IsTranslated() ? translatedText : sourceText;
}

void LocalizedString::Describe(Fields<LocalizedString>& fields) {
    fields.ReadWith([](const Value& data, LocalizedString& target, ReadContext& context) {
        target = FromValue<std::string>(data, context);
    });
    fields.WriteWith([](const LocalizedString& source, WriteContext&) { return Value(source.sourceText); });
}

} // namespace Nuvo
