#pragma once

#include "game/common/ui/view_widget_populator.h"
#include "ui/views/view_layer_pair.h"

namespace Pellory {

/// Spends a rename token on a new name. What makes a good name is for the server to say.
class NameChangePopupPopulator final : public ViewWidgetPopulator {
public:
    static void Describe(Fields<NameChangePopupPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void DesignerInitialize() override;
    void StartRuntimePopulating() override;

private:
    void Refill();
    void OnInputReceived(const std::string& text);
    void OnChangeClicked(const std::string& text);
    void OfferToken() const;
    void OnRenamed();

    ViewLayerPair buyTokenView;
    std::string currentNameInput;
};

} // namespace Pellory
