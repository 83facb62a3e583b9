/*
 * Declares the view of a private conversation. The other player's id is read at setup, and
 * handlers for the user, the message ids and the connection then update the view. A routine can
 * poll for messages in between.
 */
#pragma once

#include "game/common/toasts/pellory_toast_manager.h"
#include "game/common/ui/awaited_list.h"
#include "game/common/ui/view_widget_populator.h"
#include "ui/views/view_hash.h"
#include "ui/views/view_layer_pair.h"

namespace Nuvo {
// A forward declaration is enough, because the class holds only a `Handle` to the field.
class NativeInputField;
}

namespace Pellory {

class ChatInput;
struct User;

/// The conversation with one other player, whose id it is opened with.
class PrivateChatPopulator final : public ViewWidgetPopulator {
public:
    static void Describe(Fields<PrivateChatPopulator>& fields);

private:
    using Toast = PelloryToastManager::Toast;

    void RuntimeInitialize() override;
    void RuntimeSetup(const ValueList& args) override { ReadArguments(args, otherUserId); }
    void StartRuntimePopulating() override;
    void StopRuntimePopulating() override;

    void OnSubscriptionUpdate();
    void StartFallbackPolling();
    void StopFallbackPolling();
    Routine PollRepeatedly();
    void Poll();

    void OnOtherUserUpdate();
    void OnMessageIdListUpdate();
    void PopulateMessages();

    void OnSend(const std::string& text);
    void OnAvatarClicked(const ValueList& args);
    void OnManage();
    bool IsFromOtherUser(const Toast& toast) const;

    Handle<NativeInputField> inputField;
    ViewLayerPair profileMiniView;
    ViewLayerPair manageMenuChildView;

    AwaitedList list{*this, widgetData};
    int otherUserId = 0;
    /// Until one has succeeded, the next poll asks for the newest messages.
    bool initialPoll = true;
    std::optional<int> lastId;
    // Held so that `StopFallbackPolling` can end the routine that `StartFallbackPolling` began.
    Ref<RunningRoutine> fallbackPolling;
    Ref<User> otherUser;
    Ref<ChatInput> input;
    std::optional<ViewHash> manageChildViewHash;
    // Separate from the other observations, so that it can be cleared without ending them.
    ObservationSet messageObservation;
};

} // namespace Pellory
