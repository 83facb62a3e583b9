#pragma once

#include "ui/widgets/input/button_widget.h"

namespace Pellory {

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

} // namespace Pellory
