#include "engine/data/type_registry.h"
#include "foundation/pools/base_poolable_object.h"
#include "game/story/records/tutorial_trigger.h"
#include "game/story/ui/tutorial/tutorial_controller.h"
#include "runtime/fields.h"
#include "ui/widgets/widget.h"

namespace Pellory {
namespace {

/// Adds a `TutorialTrigger` to the tutorial when an element of a view appears, and removes it when the element
/// disappears. Steps of the tutorial can wait for this trigger. In most cases, it contains the element's name.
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
    void AddTrigger();
    void RemoveTrigger();

    TutorialTriggerType triggerType = TutorialTriggerType::UI_TRIGGER;
    int intParameter1 = 0;
    int intParameter2 = 0;
    std::string strParameter;
    bool fireOnEnable = true;
    /// Whether the trigger is added to the tutorial when a pool spawns the element, and removed when the element is
    /// despawned. `fireOnEnable` does the same when the element is enabled and disabled.
    bool fireOnPool = false;
    bool hasStarted = false;
    /// The trigger that was added to the tutorial. Null if there is none.
    Ref<TutorialTrigger> addedTrigger;
};

/// Lets the widget data choose the name that a `TutorialUITrigger` reports to the tutorial.
class TutorialUITriggerWidget : public Widget {
public:
    void Setup(const ListRef& arguments = {}) override;

    static void Describe(Fields<TutorialUITriggerWidget>& fields);
    static void Wire(TutorialUITriggerWidget& widget);

private:
    void UpdateName();

    WidgetDataKey tutorialUITriggerNameDataKey = "tutorial_ui_trigger_name";
    Handle<TutorialUITrigger> tutorialUITrigger;
};

/// Maps each trigger to the number of elements that have added it. A screen can open before another one with the same
/// name has closed, so the trigger is removed only with the last element.
Dictionary<Ref<TutorialTrigger>, int> elementCountByTrigger;
const ResetOnRestart resetCounts([] { elementCountByTrigger.Clear(); });

} // namespace

void TutorialUITrigger::SetStrParameter(const std::string& parameter) {
    if (parameter == strParameter)
        return;
    const bool isAdded = addedTrigger != nullptr;
    RemoveTrigger();
    strParameter = parameter;
    if (isAdded)
        AddTrigger();
}

void TutorialUITrigger::Describe(Fields<TutorialUITrigger>& fields) {
    fields.Add("type", &TutorialUITrigger::triggerType)
        .Add("text", &TutorialUITrigger::strParameter)
        .Add("number", &TutorialUITrigger::intParameter1)
        .Add("secondNumber", &TutorialUITrigger::intParameter2)
        .Add("fireOnEnable", &TutorialUITrigger::fireOnEnable)
        .Add("fireOnPool", &TutorialUITrigger::fireOnPool);
}

void TutorialUITrigger::OnEnable() {
    // Adds no trigger before `OnStart`, because the element may not have received its name yet.
    if (hasStarted && fireOnEnable)
        AddTrigger();
}

void TutorialUITrigger::OnStart() {
    hasStarted = true;
    OnEnable();
}

void TutorialUITrigger::OnDisable() {
    if (fireOnEnable)
        RemoveTrigger();
}

void TutorialUITrigger::OnSpawned() {
    if (fireOnPool)
        AddTrigger();
}

void TutorialUITrigger::OnDespawned() {
    if (fireOnPool)
        RemoveTrigger();
}

Ref<TutorialTrigger> TutorialUITrigger::BuildTrigger() const {
    const auto newTrigger = TutorialTrigger::GetTriggerObject(triggerType);
    if (const auto number = newTrigger.As<IntTutorialTrigger>())
        number->intParameter = intParameter1;
    if (const auto numbers = newTrigger.As<TwoIntTutorialTrigger>()) {
        numbers->intParameter1 = intParameter1;
        numbers->intParameter2 = intParameter2;
    }
    if (const auto text = newTrigger.As<StringTutorialTrigger>())
        text->strParameter = strParameter;
    return newTrigger;
}

void TutorialUITrigger::AddTrigger() {
    TutorialController* controller = TutorialController::RunningInstance();
    if (!controller || addedTrigger)
        return;
    addedTrigger = BuildTrigger();
    ++elementCountByTrigger[addedTrigger];
    controller->AddTrigger(addedTrigger);
}

void TutorialUITrigger::RemoveTrigger() {
    const Ref<TutorialTrigger> trigger = std::exchange(addedTrigger, nullptr);
    if (!trigger)
        return;
    const int remainingElements = --elementCountByTrigger[trigger];
    if (remainingElements > 0)
        return;
    elementCountByTrigger.Remove(trigger);
    if (TutorialController* controller = TutorialController::TryInstance())
        controller->RemoveTrigger(trigger);
}

void TutorialUITriggerWidget::Setup(const ListRef&) {
    ObserveKey<&TutorialUITriggerWidget::UpdateName>(tutorialUITriggerNameDataKey);
}

void TutorialUITriggerWidget::Describe(Fields<TutorialUITriggerWidget>& fields) {
    fields.Inherit<Widget>()
        .Add("key", &TutorialUITriggerWidget::tutorialUITriggerNameDataKey)
        .Add("trigger", &TutorialUITriggerWidget::tutorialUITrigger);
}

void TutorialUITriggerWidget::Wire(TutorialUITriggerWidget& widget) {
    widget.FindUnlessSet(widget.tutorialUITrigger);
}

void TutorialUITriggerWidget::UpdateName() {
    if (const auto name = ReadKey("TutorialUITriggerWidget", tutorialUITriggerNameDataKey))
        tutorialUITrigger->SetStrParameter(name->TryAs<std::string>().value_or(""));
}

const Registration tutorialUiTrigger([](TypeRegistry& types) {
    types.Add<TutorialUITrigger>().Add<TutorialUITriggerWidget>().Wire(&TutorialUITriggerWidget::Wire);
});

} // namespace Pellory
