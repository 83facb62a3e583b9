/*
 * Merges the data from a parent with the populator's own values, and falls back on the parent for
 * callbacks and the asset provider. The parent is found through the model at each call, so a
 * change of `parentWidgetModel` takes effect at once.
 */
#include "ui/widgets/child_widget_populator.h"

#include "ui/widgets/widget_model.h"

namespace Nuvo {

void ChildWidgetPopulator::OnBaseDictionaryChangeFromParent(const DictionaryRef& dictionary) {
    backingDictionaryBase = dictionary;
    RefreshModels();
}

DictionaryRef ChildWidgetPopulator::GetData() {
    // Works on a clone to keep the received data unchanged. For example, {a: 1, b: 2} and the own
    // value {b: 3} give {a: 1, b: 3}.
    const DictionaryRef merged = backingDictionaryBase.Clone();
    for (const auto& [key, value] : widgetData)
        merged.Set(key, value);
    return merged;
}

ViewCallback ChildWidgetPopulator::GetCallback(std::string_view name, bool ignoreMissing) {
    const Handle<AbstractWidgetPopulator> parent = ParentPopulator();
    if (!parent)
        return GenericWidgetPopulator::GetCallback(name, ignoreMissing);
    // A missing own callback must not throw yet. The parent's lookup then applies the caller's
    // `ignoreMissing`.
    const ViewCallback ownCallback = GenericWidgetPopulator::GetCallback(name, /*ignoreMissing=*/true);
    return ownCallback ? ownCallback : parent->GetCallback(name, ignoreMissing);
}

Ref<AbstractWidgetAssetProvider> ChildWidgetPopulator::GetAssetProvider() {
    const Handle<AbstractWidgetPopulator> parent = ParentPopulator();
    return parent ? parent->GetAssetProvider() : GenericWidgetPopulator::GetAssetProvider();
}

void ChildWidgetPopulator::DropReferences() {
    GenericWidgetPopulator::DropReferences();
    backingDictionaryBase = DictionaryRef();
}

Handle<AbstractWidgetPopulator> ChildWidgetPopulator::ParentPopulator() const {
    const Handle<WidgetModel> parent = widgetModel ? widgetModel->parentWidgetModel : nullptr;
    return parent ? parent->GetPopulator() : nullptr;
}

} // namespace Nuvo
