#pragma once

#include "foundation/pools/base_poolable_object.h"
#include "game/story/records/tutorial_trigger.h"
#include "ui/widgets/widget.h"

namespace Pellory {

/// Tells the running tutorial that its element is there: a trigger, usually a name, for as long as it is enabled.
class TutorialUITrigger : public Component, public IPoolableLifecycleListener {
public:
    void SetStrParameter(const std::string& parameter);

    static void Describe(Fields<TutorialUITrigger>& fields);

protected:
    void OnEnable() override;
    void OnStart() override;
    void OnDisable() override;
    void OnSpawned() override;
    void OnDespawned() override;

private:
    Ref<TutorialTrigger> BuildTrigger() const;
    void Add();
    void Remove();

    TutorialTriggerType triggerType = TutorialTriggerType::UI_TRIGGER;
    int intParameter1 = 0;
    int intParameter2 = 0;
    std::string strParameter;
    bool fireOnEnable = true;
    /// From when a pool hands the element out until it gets it back.
    bool fireOnPool = false;
    bool started = false;
    /// Null while the tutorial has not been told.
    Ref<TutorialTrigger> addedTrigger;
};

/// Takes the text of its `TutorialUITrigger` from the data.
class TutorialUITriggerWidget : public Widget {
public:
    void Setup(const ValueList& arguments = {}) override;

    static void Describe(Fields<TutorialUITriggerWidget>& fields);
    static void Wire(TutorialUITriggerWidget& widget);

private:
    void UpdateName();

    WidgetDataKey tutorialUITriggerNameDataKey = "tutorial_ui_trigger_name";
    Handle<TutorialUITrigger> tutorialUITrigger;
};

} // namespace Pellory
