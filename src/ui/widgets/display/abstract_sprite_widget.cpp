/*
 * Loads sprites through the asset provider and passes a result on only if its name still equals
 * `requestedName` when it arrives.
 */
#include "ui/widgets/display/abstract_sprite_widget.h"

#include "engine/render/sprite.h"
#include "runtime/fields.h"
#include "ui/widgets/abstract_widget_asset_provider.h"

namespace Nuvo {

void AbstractSpriteWidget::Describe(Fields<AbstractSpriteWidget>& fields) {
    fields.Inherit<Widget>().Add("onSpriteUpdated", &AbstractSpriteWidget::onSpriteUpdated);
}

void AbstractSpriteWidget::LoadSprite(const std::string& name) {
    // This comes before the test for an empty name, so that an empty name also makes a sprite that
    // is still loading outdated.
    requestedName = name;
    if (name.empty())
        return;
    provider = GetAssetProvider();
    const auto onLoaded = [this, name](Ref<Sprite> sprite) {
        if (!IsDestroyed() && name == requestedName)
            OnSpriteLoaded(name, sprite);
    };
    if (provider)
        provider->LoadAssetWithContext<Sprite>(*this, name, {this, onLoaded});
}

void AbstractSpriteWidget::OnDestroy() {
    if (provider)
        provider->ReleaseAssetsWithContext(*this);
}

} // namespace Nuvo
