#include "engine/data/type_registry.h"
#include "ui/camera/camera_touch_handler.h"
#include "ui/widgets/input/button_widget.h"

namespace Pellory {
namespace {

/// A button that the player clicks by tapping an object in the 3D scene.
class FurnitureSlotButtonWidget final : public ButtonWidget {
public:
    void SetupSlot(Handle<WidgetModel> model, std::string callbackKey, const std::string& argumentsKey);
};

/// Lets the player tap each child of its node. While the room has the focus, a tap opens the popup of the furniture
/// slot that this child contains.
class FurnitureSlotAssetController final : public Component {
public:
    static void Describe(Fields<FurnitureSlotAssetController>&) {}

protected:
    void OnCreate() override;
};

} // namespace

void FurnitureSlotButtonWidget::SetupSlot(Handle<WidgetModel> model, std::string callbackKey,
                                          const std::string& argumentsKey) {
    widgetModel = std::move(model);
    methodKey = std::move(callbackKey);
    argsDataKey = WidgetDataKey(argumentsKey);
}

void FurnitureSlotAssetController::OnCreate() {
    for (const Ref<SceneNode>& touchTarget : Node().Children()) {
        // The button gets its arguments from the slot's widget model, and its callback from the room's populator above
        // this model.
        const Handle<FurnitureSlotButtonWidget> button = touchTarget->AddComponent<FurnitureSlotButtonWidget>();
        button->SetupSlot(touchTarget->GetComponentInChildren<WidgetModel>(Inactive::Include),
                          /*callbackKey=*/"open_furniture_slot",
                          /*argumentsKey=*/"furniture_slot_preview_params");
        touchTarget->AddComponent<CameraTouchHandler>()->onTouch.Add(
            {button, &FurnitureSlotButtonWidget::OnButtonClick});
    }
}

const Registration furnitureSlotAssetController([](TypeRegistry& types) { types.Add<FurnitureSlotAssetController>(); });

} // namespace Pellory
