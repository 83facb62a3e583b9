#pragma once

#include "engine/scene/component.h"
#include "foundation/localization/localized_string.h"

namespace Nuvo {

/// Gives the label on its node a text that data fixes, in the player's language.
class LocalizedText : public Component {
public:
    static void Describe(Fields<LocalizedText>& fields);
    static void Wire(LocalizedText& text);

private:
    LocalizedString text;
};

} // namespace Nuvo
