/*
 * Holds the single event through which the whole program asks for atlases, and describes the
 * sprite list as a field.
 */
#include "engine/render/sprite_atlas.h"

#include "runtime/fields.h"

namespace Engine {

Event<const std::string&, const SpriteAtlas::Delivery&>& SpriteAtlas::OnRequested() {
    static Event<const std::string&, const Delivery&> event;
    return event;
}

void SpriteAtlas::Describe(Fields<SpriteAtlas>& fields) {
    fields.Add("sprites", &SpriteAtlas::sprites);
}

} // namespace Engine
