/*
 * Builds a model in code, as a node template with a sprite on a child node, and registers the
 * builder for addresses that start with `standee:`.
 */
#include "game/home/scene/standee.h"

#include "engine/assets/assets.h"
#include "engine/data/type_registry.h"
#include "engine/render/sprite.h"
#include "engine/render/sprite_renderer.h"

namespace Pellory {

Ref<SceneNode> CreateStandee(const std::string& pictureAddress) {
    const Ref<SceneNode> model = SceneNode::CreateTemplate("Standee");
    const Handle<SceneNode> picture = SceneNode::Create("Picture", model);
    // Half of the sprite's height of 1, so a centred picture spans 0 to 1.
    picture->SetLocalPosition({0, 0.5f, 0});
    const Handle<SpriteRenderer> renderer = picture->AddComponent<SpriteRenderer>();
    renderer->SetSprite(Assets::Get<Sprite>(pictureAddress));
    renderer->SetSize(Vector2::One());
    return model;
}

const Registration standees([](TypeRegistry& types) { types.Scheme("standee:", &CreateStandee); });

} // namespace Pellory
