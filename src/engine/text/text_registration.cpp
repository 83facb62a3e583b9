#include "engine/text/text_registration.h"

#include "engine/data/type_registry.h"
#include "engine/render/sprite.h"
#include "engine/text/emoji.h"
#include "engine/text/input_caret.h"
#include "engine/text/input_field.h"
#include "engine/text/text.h"

namespace Engine {

void RegisterTextTypes(TypeRegistry& registry) {
    registry.Add<Text>().Method("SetText", &Text::SetText);
    registry.Add<InputField>().Method("ActivateInputField", &InputField::ActivateInputField);
    // Data files never mention this type. But an input field that was edited contains a caret, and the field can only
    // be cloned if the caret's type is registered.
    registry.Add<InputCaret>();
    registry.Scheme("emoji:", &Emoji::CreateSprite);
}

} // namespace Engine
