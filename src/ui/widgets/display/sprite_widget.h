#pragma once

#include "ui/widgets/display/abstract_sprite_widget.h"

namespace Engine {
class SpriteRenderer;
}

namespace Nuvo {

/// Shows a sprite in the 3D scene. The address of the sprite is in the widget data.
class SpriteWidget : public AbstractSpriteWidget {
public:
    void Setup(const ListRef& arguments = {}) override;

    static void Describe(Fields<SpriteWidget>& fields);
    static void Wire(SpriteWidget& widget);

    WidgetDataKey spriteDataKey;
    Handle<SpriteRenderer> spriteRenderer;

protected:
    void OnSpriteLoaded(const std::string& name, const Ref<Sprite>& sprite) override;

private:
    void UpdateSprite(const Value& value);
};

} // namespace Nuvo
