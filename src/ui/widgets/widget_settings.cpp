/*
 * Keeps one default asset provider for the whole program in a file-local variable. Each settings
 * component overwrites it with its own field when it is created, so a component whose field is
 * null clears the default.
 */
#include "ui/widgets/widget_settings.h"

#include "runtime/fields.h"
#include "ui/widgets/abstract_widget_asset_provider.h"

namespace Nuvo {
namespace {

Ref<AbstractWidgetAssetProvider> defaultProvider;

} // namespace

Ref<AbstractWidgetAssetProvider> WidgetSettings::AssetProvider() {
    return defaultProvider;
}

void WidgetSettings::SetAssetProvider(Ref<AbstractWidgetAssetProvider> provider) {
    defaultProvider = std::move(provider);
}

void WidgetSettings::Describe(Fields<WidgetSettings>& fields) {
    fields.Add("assetProvider", &WidgetSettings::assetProvider);
}

void WidgetSettings::OnCreate() {
    SetAssetProvider(assetProvider);
}

} // namespace Nuvo
