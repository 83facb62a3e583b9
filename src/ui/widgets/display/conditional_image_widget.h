#pragma once

#include "ui/widgets/display/abstract_sprite_widget.h"

namespace Nuvo {

/// Shows one of several sprites on an image, depending on a state in the widget data. The state is compared as text
/// with each `stateKey`. If `stateDataKey` has the type `INTEGER`, an integer state is an index into `imageAssets`. If
/// nothing matches, the image shows its original sprite.
class ConditionalImageWidget : public AbstractSpriteWidget {
public:
    struct StateKeyImageAssets {
        static void Describe(Fields<StateKeyImageAssets>& fields);

        std::string stateKey;
        std::string imageAsset;
    };

    void Setup(const ListRef& arguments = {}) override;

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
