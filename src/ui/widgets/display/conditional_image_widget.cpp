#include "ui/widgets/display/conditional_image_widget.h"

#include "engine/canvas/image.h"
#include "engine/render/sprite.h"
#include "runtime/fields.h"

#include <algorithm>

namespace Nuvo {

void ConditionalImageWidget::StateKeyImageAssets::Describe(Fields<StateKeyImageAssets>& fields) {
    fields.Add("state", &StateKeyImageAssets::stateKey).Add("sprite", &StateKeyImageAssets::imageAsset);
}

void ConditionalImageWidget::Setup(const ListRef&) {
    ObserveKey<&ConditionalImageWidget::UpdateImage>(stateDataKey);
}

void ConditionalImageWidget::Describe(Fields<ConditionalImageWidget>& fields) {
    fields.Inherit<AbstractSpriteWidget>()
        .Add("key", &ConditionalImageWidget::stateDataKey)
        .Add("states", &ConditionalImageWidget::imageAssets)
        .Add("image", &ConditionalImageWidget::image);
}

void ConditionalImageWidget::Wire(ConditionalImageWidget& widget) {
    widget.FindUnlessSet(widget.image);
}

void ConditionalImageWidget::OnCreate() {
    originalSprite = image->GetSprite();
    Widget::OnCreate();
}

void ConditionalImageWidget::OnSpriteLoaded(const std::string&, const Ref<Sprite>& sprite) {
    if (sprite)
        SetSprite(image, sprite);
}

void ConditionalImageWidget::UpdateImage(const Value& state) {
    const std::string name = AssetFor(state);
    // Without a name, this loads nothing, but a sprite that is still loading won't be shown any more.
    LoadSprite(name);
    if (name.empty())
        SetSprite(image, originalSprite);
}

std::string ConditionalImageWidget::AssetFor(const Value& state) const {
    // The type of a key usually only says how its value is found. Here, it also says what a whole number in the data
    // means: an index for the type `INTEGER`, and otherwise the name of a state.
    const bool isIndexOfAsset = state.IsInteger() && stateDataKey.keyType == WidgetDataKeyType::INTEGER;
    if (isIndexOfAsset) {
        const int index = state.AsOr(-1);
        return index >= 0 && index < ssize(imageAssets) ? imageAssets[index].imageAsset : "";
    }
    if (!state.IsBool() && !state.IsText() && !state.IsInteger())
        return "";
    // If several entries have the same state, the last one counts.
    const auto lastMatch =
        std::ranges::find(imageAssets.rbegin(), imageAssets.rend(), state.ToString(), &StateKeyImageAssets::stateKey);
    return lastMatch == imageAssets.rend() ? "" : lastMatch->imageAsset;
}

} // namespace Nuvo
