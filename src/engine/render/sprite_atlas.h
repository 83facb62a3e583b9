#pragma once

#include "engine/render/sprite.h"
#include "runtime/event.h"
#include "runtime/fields_fwd.h"

namespace Engine {

/// A group of sprites that are loaded together. A tag identifies the group.
struct SpriteAtlas : Asset {
    /// A callback that gets the loaded atlas, or null if it could not be loaded.
    using Delivery = Completion<void(Ref<SpriteAtlas>)>;

    /// Code that needs an atlas invokes this event with the tag of the atlas. The listener loads the atlas and runs the
    /// `Delivery`.
    static Event<const std::string&, const Delivery&>& OnRequested();

    static void Describe(Fields<SpriteAtlas>& fields);

    std::vector<Ref<Sprite>> sprites;
};

} // namespace Engine
