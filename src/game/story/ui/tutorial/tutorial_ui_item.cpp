/*
 * Makes elements of the user interface known to the tutorial by name, so that it can highlight
 * them. A `TutorialUIItem` registers with the running controller when it is created, asks for a
 * new highlight when it is enabled or disabled, and is removed when it is destroyed.
 * `TutorialUIItemWidget` reads the name from its data and passes it to its item.
 */
#include "game/story/ui/tutorial/tutorial_ui_item.h"

#include "engine/data/type_registry.h"
#include "foundation/logging/logging.h"
#include "game/story/ui/tutorial/tutorial_controller.h"
#include "runtime/fields.h"
#include "ui/views/view_controller.h"

namespace Pellory {

void TutorialUIItem::SetTutorialItemName(const std::string& name) {
    // An element that is named while no tutorial is running can't be highlighted until it is named again.
    TutorialController* controller = TutorialController::RunningInstance();
    if (!controller)
        return;
    // The controller groups its items by name, so the item must be removed while it still has the
    // old name, and added again under the new one.
    controller->RemoveTutorialUIItem(*this);
    tutorialItemName = name;
    controller->AddTutorialUIItem(*this);
}

bool TutorialUIItem::CanBeHighlighted() const {
    // Inactive parents are included, so that an item in a hidden view simply can't be highlighted,
    // and isn't reported as an error.
    if (GetComponentInParent<ViewController>(Inactive::Include))
        return IsActiveAndEnabled();
    Logging::LogError(this, "TutorialItemWidget should not be instantiated outside of a view.");
    return false;
}

void TutorialUIItem::Describe(Fields<TutorialUIItem>& fields) {
    fields.Add("itemName", &TutorialUIItem::tutorialItemName);
}

void TutorialUIItem::OnCreate() {
    if (TutorialController* controller = TutorialController::RunningInstance())
        controller->AddTutorialUIItem(*this);
}

void TutorialUIItem::OnEnable() {
    if (TutorialController* controller = TutorialController::RunningInstance())
        controller->UpdateHighlight();
}

void TutorialUIItem::OnDisable() {
    if (TutorialController* controller = TutorialController::RunningInstance())
        controller->UpdateHighlight();
}

void TutorialUIItem::OnDestroy() {
    // Uses `TryInstance`, because the item may have been registered before the tutorial stopped.
    // `RunningInstance` would then return null, and the item would stay registered.
    if (TutorialController* controller = TutorialController::TryInstance())
        controller->RemoveTutorialUIItem(*this);
}

void TutorialUIItemWidget::Setup(const ListRef&) {
    ObserveKey<&TutorialUIItemWidget::UpdateName>(tutorialItemNameDataKey);
}

void TutorialUIItemWidget::Describe(Fields<TutorialUIItemWidget>& fields) {
    fields.Inherit<Widget>()
        .Add("key", &TutorialUIItemWidget::tutorialItemNameDataKey)
        .Add("item", &TutorialUIItemWidget::tutorialUIItem);
}

void TutorialUIItemWidget::Wire(TutorialUIItemWidget& widget) {
    widget.FindUnlessSet(widget.tutorialUIItem);
}

void TutorialUIItemWidget::UpdateName() {
    // If the key can't be read, the item keeps its name. A value that isn't a string gives it an
    // empty name.
    if (const auto name = ReadKey("TutorialUIItemWidget", tutorialItemNameDataKey))
        tutorialUIItem->SetTutorialItemName(name->TryAs<std::string>().value_or(""));
}

const Registration tutorialUiItem([](TypeRegistry& types) {
    types.Add<TutorialUIItem>().Add<TutorialUIItemWidget>().Wire(&TutorialUIItemWidget::Wire);
});

} // namespace Pellory
