#include "game/home/scene/furniture_slot_asset_controller.h"

#include "ui/camera/camera_touch_handler.h"

namespace Pellory {

void FurnitureSlotButtonWidget::SetupSlot(Handle<WidgetModel> model, std::string method,
                                          const std::string& argumentsKey) {
    widgetModel = std::move(model);
    methodKey = std::move(method);
    argsDataKey = WidgetDataKey(argumentsKey);
}

void FurnitureSlotAssetController::OnCreate() {
    for (const Ref<SceneNode>& target : Node().Children()) {
        // The slot's model holds the arguments, and leads to the room's populator.
        const Handle<FurnitureSlotButtonWidget> button = target->AddComponent<FurnitureSlotButtonWidget>();
        button->SetupSlot(target->GetComponentInChildren<WidgetModel>(Inactive::Include), "open_furniture_slot",
                          "furniture_slot_preview_params");
        target->AddComponent<CameraTouchHandler>()->onTouch.Add({button, &FurnitureSlotButtonWidget::OnButtonClick});
    }
}

} // namespace Pellory
