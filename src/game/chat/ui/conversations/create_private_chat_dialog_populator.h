#pragma once

#include "game/common/ui/view_widget_populator.h"
#include "ui/views/view_layer_pair.h"

namespace Nuvo {
class NativeInputField;
}

namespace Pellory {

struct OtherUser;
struct OtherUsersPacket;

/// Finds players by name, for the player to write to.
class CreatePrivateChatDialogPopulator final : public ViewWidgetPopulator {
public:
    static void Describe(Fields<CreatePrivateChatDialogPopulator>& fields);

private:
    void RuntimeInitialize() override;

    void OnUsernameChanged(const std::string& username);
    void OnUsernameEntered(const std::string& username);
    void OnUsernameClear();
    void OnUsersFound(const std::string& username, const Ref<OtherUsersPacket>& answer);
    void Refill();

    ViewLayerPair privateChatView;
    ViewLayerPair profileMiniView;
    Handle<NativeInputField> usernameInput;
    std::vector<Ref<OtherUser>> otherUsers;
    /// What was searched for last. An answer to anything older is dropped.
    std::string lastUsername;
};

} // namespace Pellory
