#pragma once

#include "engine/render/sprite.h"
#include "runtime/event.h"
#include "runtime/fields_fwd.h"

namespace Engine {

/// Sprites that are delivered together, under a tag.
struct SpriteAtlas : Asset {
    /// Gets null when the atlas could not be loaded.
    using Delivery = Completion<void(Ref<SpriteAtlas>)>;

    /// For whoever needs an atlas that is not loaded to raise, with its tag.
    static Event<const std::string&, const Delivery&>& OnRequested();

    static void Describe(Fields<SpriteAtlas>& fields);

    std::vector<Ref<Sprite>> sprites;
};

} // namespace Engine
