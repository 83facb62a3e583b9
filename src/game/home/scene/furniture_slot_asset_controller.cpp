#include "engine/data/type_registry.h"
#include "ui/camera/camera_touch_handler.h"
#include "ui/widgets/input/button_widget.h"

namespace Pellory {
namespace {

/// A button that code sets up and a tap in the scene clicks.
class FurnitureSlotButtonWidget final : public ButtonWidget {
public:
    void SetupSlot(Handle<WidgetModel> model, std::string method, const std::string& argumentsKey);
};

/// Makes each child of its node a tap target that opens the slot within it.
class FurnitureSlotAssetController final : public Component {
public:
    static void Describe(Fields<FurnitureSlotAssetController>&) {}

protected:
    void OnCreate() override;
};

} // namespace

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

const Registration furnitureSlotAssetController([](TypeRegistry& types) { types.Add<FurnitureSlotAssetController>(); });

} // namespace Pellory
