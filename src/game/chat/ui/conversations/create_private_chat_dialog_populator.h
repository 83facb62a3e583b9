/*
 * Declares a dialog in which the player searches for others by name. The search gets `Refill` as
 * its callback for listing what it found.
 */
#pragma once

#include "game/common/ui/awaited_list.h"
#include "game/common/ui/player_search.h"
#include "game/common/ui/view_widget_populator.h"
#include "ui/views/view_layer_pair.h"

namespace Nuvo {
class NativeInputField;
}

namespace Pellory {

/// Finds players by name, for the player to write to.
class CreatePrivateChatDialogPopulator final : public ViewWidgetPopulator {
public:
    static void Describe(Fields<CreatePrivateChatDialogPopulator>& fields);

private:
    void RuntimeInitialize() override;

    void OnUsernameChanged(const std::string& username);
    void OnUsernameClear();
    void Refill();

    ViewLayerPair privateChatView;
    ViewLayerPair profileMiniView;
    Handle<NativeInputField> usernameInput;
    AwaitedList players{*this, widgetData};
    // Must stay declared after `players`: members are initialized in the order of their
    // declaration, and this initializer passes `players` on.
    PlayerSearch search{players, {this, &CreatePrivateChatDialogPopulator::Refill}};
};

} // namespace Pellory
