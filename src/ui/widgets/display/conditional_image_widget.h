#pragma once

#include "ui/widgets/display/abstract_sprite_widget.h"

namespace Nuvo {

/// Chooses an image's sprite by a state: a text, an integer, or "True" or "False". With an `INTEGER`
/// key, an integer counts the rows instead. Without a match, the image shows its own sprite.
class ConditionalImageWidget : public AbstractSpriteWidget {
public:
    struct StateKeyImageAssets {
        static void Describe(Fields<StateKeyImageAssets>& fields);

        std::string stateKey;
        std::string imageAsset;
    };

    void Setup(const ValueList& arguments = {}) override;

    static void Describe(Fields<ConditionalImageWidget>& fields);
    static void Wire(ConditionalImageWidget& widget);

protected:
    void OnCreate() override;
    void OnSpriteLoaded(const std::string& name, const Ref<Sprite>& sprite) override;

private:
    void UpdateImage(const Value& state);
    std::string AssetFor(const Value& state) const;

    std::vector<StateKeyImageAssets> imageAssets;
    WidgetDataKey stateDataKey;
    Handle<Image> image;
    Ref<Sprite> originalSprite;
};

} // namespace Nuvo
