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
    // No data names it, but a field that has been edited must still be cloneable.
    registry.Add<InputCaret>();
    registry.Scheme("emoji:", &Emoji::CreateSprite);
}

} // namespace Engine
