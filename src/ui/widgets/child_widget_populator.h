#pragma once

#include "ui/widgets/generic_widget_populator.h"

namespace Nuvo {

/// The populator of a part of a screen. Its widget data consists of the data that it receives from its parent and its
/// own values, which replace values with the same key. Its widgets can also call the parent's callbacks.
class ChildWidgetPopulator : public GenericWidgetPopulator {
public:
    /// Receives the data of the parent. Refreshes the widgets immediately, so that they change in the same frame as the
    /// parent's.
    virtual void OnBaseDictionaryChangeFromParent(const DictionaryRef& dictionary);

    DictionaryRef GetData() override;
    ViewCallback GetCallback(std::string_view name, bool ignoreMissing = false) override;
    Ref<AbstractWidgetAssetProvider> GetAssetProvider() override;

protected:
    void OnEnable() override { StartPopulating(); }
    void OnDisable() override { StopPopulating(); }
    void DropReferences() override;

    /// The data that was last received from the parent.
    DictionaryRef backingDictionaryBase;

private:
    Handle<AbstractWidgetPopulator> ParentPopulator() const;
};

} // namespace Nuvo
