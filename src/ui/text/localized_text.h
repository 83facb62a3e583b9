#pragma once

#include "engine/scene/component.h"
#include "foundation/localization/localized_string.h"

namespace Nuvo {

/// Sets the label on its node to a fixed text from the XML, in the player's language.
class LocalizedText : public Component {
public:
    static void Describe(Fields<LocalizedText>& fields);
    static void Wire(LocalizedText& text);

private:
    LocalizedString text;
};

} // namespace Nuvo
