#pragma once

#include "game/common/ui/view_widget_populator.h"

namespace Pellory {

/// Spends a rename token on a new name. What makes a good name is for the server to say.
class NameChangePopupPopulator final : public ViewWidgetPopulator {
protected:
    void RuntimeInitialize() override;
    void DesignerInitialize() override;
    void StartRuntimePopulating() override;

private:
    void Refill();
    void OnInputReceived(const std::string& text);
    void OnChangeClicked(const std::string& text);
    void OnRenamed();

    std::string currentNameInput;
};

} // namespace Pellory
