/*
 * Shows the sprite whose name is in the widget data on a sprite renderer. UpdateSprite starts the
 * loading through the base class, and OnSpriteLoaded puts the result on the renderer. An empty
 * name clears the renderer instead.
 */
#include "ui/widgets/display/sprite_widget.h"

#include "engine/render/sprite.h"
#include "engine/render/sprite_renderer.h"
#include "foundation/logging/logging.h"
#include "runtime/fields.h"

namespace Nuvo {

void SpriteWidget::Setup(const ListRef&) {
    ObserveKey<&SpriteWidget::UpdateSprite>(spriteDataKey);
}

void SpriteWidget::Describe(Fields<SpriteWidget>& fields) {
    fields.Inherit<AbstractSpriteWidget>()
        .Add("key", &SpriteWidget::spriteDataKey)
        .Add("renderer", &SpriteWidget::spriteRenderer);
}

void SpriteWidget::Wire(SpriteWidget& widget) {
    widget.FindUnlessSet(widget.spriteRenderer);
}

void SpriteWidget::OnSpriteLoaded(const std::string&, const Ref<Sprite>& sprite) {
    // If there is no sprite, the renderer keeps what it shows.
    if (sprite)
        SetSprite(spriteRenderer, sprite);
}

void SpriteWidget::UpdateSprite(const Value& value) {
    // A missing key is an error and changes nothing, while a key with an empty value clears the
    // sprite. The value alone would not tell these cases apart.
    if (!widgetModel->ContainsKey(spriteDataKey.keyAsString))
        return Logging::LogError("widgetModel does not contain key {0} - [SpriteWidget]{1}", spriteDataKey,
                                 GetObjectPath());
    // A value that is not a text becomes an empty name, and so clears the sprite.
    const auto name = value.AsOrDefault<std::string>();
    // Without a name, this loads nothing, but a sprite that is still loading won't be shown any more.
    LoadSprite(name);
    if (name.empty())
        SetSprite(spriteRenderer, nullptr);
}

} // namespace Nuvo
