/*
 * Holds the state behind the chat dialog: the widget data of the channels, the lists of messages
 * and conversations, and what the player is writing. The channel joins these parts, since the tab
 * items and the writings are both maps by channel. Input takes a path of its own, in which
 * OnInputChat stores the length of the text and PopulateCharacterCount copies the result to the
 * channel's tab item.
 */
#pragma once

#include "game/chat/ui/channels/channel_writing.h"
#include "game/chat/ui/channels/chat_display_setting.h"
#include "game/common/ui/awaited_list.h"
#include "game/common/ui/tab_metrics_view_populator.h"
#include "ui/views/view_layer_pair.h"

#include <map>

namespace Pellory {

class RealmLinkMessageParser;
class ReportMessageBehaviour;

/// The chat: a page for each channel. That of a channel with announcements has tabs of its own.
class ChatDialogPopulator final : public TabMetricsViewPopulator {
public:
    static void Describe(Fields<ChatDialogPopulator>& fields);

private:
    using Channel = UIChatService::Channel;
    using Messages = std::vector<Ref<ChatMessage>>;

    /// The key of a channel's chat among its tabs, where the others have a category's number.
    static constexpr int CHAT_CATEGORY = -1;

    struct ChannelData {
        ValueDictionary channelTabItem;
        /// Empty without announcements.
        std::map<int, ValueDictionary> categoryTabItems;
    };

    void RuntimeInitialize() override;
    void StartRuntimePopulating() override;
    void StopRuntimePopulating() override;
    void OnTabChanged(int selectedIndex) override;

    void PopulateChannels();
    void PopulateCategories(Channel channel);
    void PopulateCharacterCount(Channel channel);
    // Without a category this concerns the channel's chat, because the default is CHAT_CATEGORY.
    ValueDictionary ContentsOf(Channel channel, int category = CHAT_CATEGORY);

    void FetchMessages();
    void FetchInbox();
    void OnMessagesUpdate();
    void OnGlobalMessagesUpdate();
    void OnCrossGlobalChatUpdate();
    void OnGroupChatsUpdate();
    void PopulateMessages(Channel channel, const Messages& messages, bool canReport);
    ValueDictionary RowOf(const Ref<ChatMessage>& message, bool canReport) const;
    void OnGroupAnnouncementsUpdate();
    ValueDictionary RowOfAnnouncement(const Ref<ChatMessage>& announcement) const;
    void OnPrivateChatPreviewsUpdate();
    void OnUnfoldingsUpdate();

    void OnViewProfile(const ValueList& args);
    void OnJoinGroup();
    void OnShowMessageOptions(const Ref<ChatMessage>& message);
    void OnGroupCategoryChange(int selectedIndex);
    // The number is cast to Channel and looked up in `writings` with `at`, so it must be that of a
    // channel with an entry there.
    void OnInputChat(int channel, const std::string& text);

    Ref<ChatDisplaySetting> settings;
    Ref<RealmLinkMessageParser> realmLinkMessageParser;
    ViewLayerPair joinGroupView;
    ViewLayerPair profileMiniView;
    ViewLayerPair privateChatView;
    ViewLayerPair createPrivateChatView;
    ViewLayerPair selectFriendView;
    Handle<NativeInputField> globalChatInputField;
    Handle<NativeInputField> groupChatInputField;
    Handle<NativeInputField> crossGlobalChatInputField;
    Handle<ReportMessageBehaviour> reportMessageBehaviour;

    // PopulateCharacterCount reads this with `at`, so a channel needs its entry here before its
    // count is filled in.
    std::map<Channel, ChannelData> channelTabItems;
    /// Those of the channels, and the conversations.
    AwaitedList messageLists{*this};
    AwaitedList inbox{*this};
    // A channel without an entry shows no character limit. CanSend and OnInputChat need the entry
    // and throw std::out_of_range without it.
    std::map<Channel, ChannelWriting> writings;
    Ref<RunningRoutine> onlineStatusPoll;
};

} // namespace Pellory
