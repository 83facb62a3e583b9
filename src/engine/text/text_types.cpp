/*
 * Registers `Text` with its `SetText` method, and lets `Emoji::CreateSprite` serve the "emoji:"
 * scheme.
 */
#include "engine/text/text_types.h"

#include "engine/data/type_registry.h"
#include "engine/render/sprite.h"
#include "engine/text/emoji.h"
#include "engine/text/text.h"

namespace Engine {

void RegisterTextTypes(TypeRegistry& registry) {
    registry.Add<Text>().Method("SetText", &Text::SetText);
    registry.Scheme("emoji:", &Emoji::CreateSprite);
}

} // namespace Engine
