#pragma once

#include "ui/widgets/generic_widget_populator.h"

namespace Nuvo {

/// Fills a part of a screen with its parent's data and, over that, its own. It populates while it is
/// enabled, and its widgets reach the callbacks of every populator above.
class ChildWidgetPopulator : public GenericWidgetPopulator {
public:
    /// Refreshes at once, so that its widgets change together with the parent's.
    virtual void OnBaseDictionaryChangeFromParent(const ValueDictionary& dictionary);

    ValueDictionary GetData() override;
    ViewCallback GetCallback(std::string_view name, bool ignoreMissing = false) override;
    Ref<AbstractWidgetAssetProvider> GetAssetProvider() override;

protected:
    void OnEnable() override { StartPopulating(); }
    void OnDisable() override { StopPopulating(); }
    void DropReferences() override;

    /// As last received from the parent.
    ValueDictionary backingDictionaryBase;

private:
    Handle<AbstractWidgetPopulator> ParentPopulator() const;
};

} // namespace Nuvo
