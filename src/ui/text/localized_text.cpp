#include "ui/text/localized_text.h"

#include "engine/text/text.h"
#include "runtime/fields.h"

namespace Nuvo {

void LocalizedText::Describe(Fields<LocalizedText>& fields) {
    fields.Add("text", &LocalizedText::text);
}

void LocalizedText::Wire(LocalizedText& text) {
    if (const Handle<Text> label = text.GetComponent<Text>())
        label->SetText(text.text);
}

} // namespace Nuvo
