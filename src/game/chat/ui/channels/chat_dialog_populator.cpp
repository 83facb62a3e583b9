/*
 * Builds the widget data of the chat dialog and keeps it in step with the stores. Initialization
 * registers the view's callbacks, creates the senders and builds the channel pages, whose
 * dictionaries stay in `channelData` so that later updates can fill them. When populating starts,
 * observers build the rows from the stores, and two calls ask the server for messages and
 * conversations. Those calls only report success or failure to the `AwaitedList` members, which
 * also learn whether the lists are empty. What the player types or taps comes back through the
 * callbacks.
 */
#include "engine/data/type_registry.h"
#include "engine/frame/routine.h"
#include "game/chat/model/block_store.h"
#include "game/chat/model/chat_api.h"
#include "game/chat/model/chat_store.h"
#include "game/chat/model/chat_store_utils.h"
#include "game/chat/model/private_chat_api.h"
#include "game/chat/model/private_chat_store.h"
#include "game/chat/model/private_chat_store_utils.h"
#include "game/chat/model/relationship_store.h"
#include "game/chat/records/chat_message.h"
#include "game/chat/ui/channels/channel_sender.h"
#include "game/chat/ui/channels/chat_display_setting.h"
#include "game/chat/ui/channels/chat_widget_data_factory.h"
#include "game/chat/ui/conversations/private_chat_widget_data_factory.h"
#include "game/chat/ui/reports/report_message_behaviour.h"
#include "game/common/ui/awaited_list.h"
#include "game/common/ui/cell_list.h"
#include "game/common/ui/tab_metrics_view_populator.h"
#include "game/common/ui/ui_unfolding_service.h"
#include "game/common/unfolding/unfolding_service.h"
#include "game/common/unfolding/unfolding_store.h"
#include "game/core/stores/config_store.h"
#include "game/core/stores/user_store.h"
#include "game/groups/model/group_service.h"
#include "game/groups/model/group_store.h"
#include "game/profile/ui/profile_mini_populator.h"
#include "game/realm/ui/realm_link_message_parser.h"
#include "runtime/fields.h"
#include "ui/text/native_input_field.h"
#include "ui/views/view_layer_pair.h"
#include "ui/views/view_layer_pair_extension.h"
#include "ui/views/view_manager.h"

#include <map>
#include <ranges>

namespace Pellory {
namespace {

/// Shows the chat, with one page for each channel. If a channel has announcements, its page has tabs.
class ChatDialogPopulator final : public TabMetricsViewPopulator {
public:
    static void Describe(Fields<ChatDialogPopulator>& fields);

private:
    using Channel = UIChatService::Channel;
    using Messages = std::vector<Ref<ChatMessage>>;

    /// The key in `categoryTabItems` of the tab with the chat messages. The keys of the other tabs are the numbers of
    /// their announcement categories.
    static constexpr int CHAT_CATEGORY = -1;

    // The dictionaries are shared with `widgetData["channel_list"]`, so a value written through
    // this struct reaches the view's data without another lookup there.
    struct ChannelData {
        DictionaryRef tabItem;
        /// Empty if the channel has no announcements, because its page then has no tabs.
        std::map<int, DictionaryRef> categoryTabItems;
    };

    // Must run before `StartRuntimePopulating`, because the update functions look up pages that
    // are created here.
    void RuntimeInitialize() override;
    void StartRuntimePopulating() override;
    void StopRuntimePopulating() override;
    void OnTabChanged(int selectedIndex) override;

    void PopulateChannels();
    void PopulateCategories(Channel channel);
    void PopulateCharacterCount(Channel channel);
    DictionaryRef ContentsOf(Channel channel, int category = CHAT_CATEGORY);

    void FetchMessages();
    void FetchInbox();
    void OnMessagesUpdate();
    void OnGlobalMessagesUpdate();
    void OnCrossGlobalChatUpdate();
    void OnGroupChatsUpdate();
    void PopulateMessages(Channel channel, const Messages& messages, bool canReport);
    DictionaryRef CreateRow(const Ref<ChatMessage>& message, bool canReport) const;
    void OnGroupAnnouncementsUpdate();
    DictionaryRef CreateAnnouncementRow(const Ref<ChatMessage>& announcement) const;
    void OnPrivateChatPreviewsUpdate();
    void OnUnfoldingsUpdate();

    void OnViewProfile(int avatarId, const Value& messageOrUser);
    void OnJoinGroup();
    void OnShowMessageOptions(const Ref<ChatMessage>& message);
    void OnGroupCategoryChange(int selectedIndex);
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

    // Has an entry for each channel that the settings list. The update functions look up the
    // global, cross-global, group and private channels with `at`, so the settings must contain all
    // four.
    std::map<Channel, ChannelData> channelData;
    /// Tracks the call that fills the message lists. `inboxStatus` tracks the call that fills the list of private
    /// conversations.
    AwaitedList messageListStatus{*this};
    AwaitedList inboxStatus{*this};
    // Holds the channels whose messages are sent from this dialog. Private messages have no sender
    // here, so code that handles any channel must expect a missing entry.
    std::map<Channel, ChannelSender> channelSenders;
    // Kept so that `StopRuntimePopulating` can end the polling.
    Ref<RunningRoutine> onlineStatusPoll;
};

/// Returns the id of the message's sender. For an announcement, returns the id of the player whom it is about.
std::optional<int> SenderOrSubjectIdOf(const ChatMessage& message) {
    return ChatMessageExtension::IsAnnouncement(message) ? AnnouncementExtension::GetAnnouncementUserId(message)
                                                         : message.userId;
}

/// The chat of the player's city and the chat of all cities number their messages separately, so both can contain the
/// same `ChatMessage::id`. Returns an id that is unique in both.
int ReportSelectionIdOf(const ChatMessage& message) {
    // For example, message 42 of the city's chat gives 42, and message 42 of the chat of all
    // cities gives -42. This works because ids are positive; an id of 0 would be the same in both.
    return ChatMessageExtension::IsCrossGlobalChat(message) ? -message.id : message.id;
}

// Each call creates its own empty `content_list`. `PopulateCategories` adds tabs to that very
// list, while the message updates replace it with a new list of rows.
DictionaryRef TabItem(int identifier, const std::string& title) {
    return {{"tab_identifier", identifier},
            {"tab_title", title},
            {"tab_badge_count", 0},
            {"contents", DictionaryRef{{"content_list", ListRef()}}}};
}

/// Calls `createRow` for each message, the newest first, and returns the rows.
template <class RowFactory>
CellList CreateRowsNewestFirst(const std::vector<Ref<ChatMessage>>& messages, const RowFactory& createRow) {
    const CellList rows;
    // The messages run from the oldest to the newest, so they are walked backwards: 1, 2, 3 become
    // the rows 3, 2, 1.
    for (const Ref<ChatMessage>& message : std::views::reverse(messages))
        rows.Add(createRow(message));
    return rows;
}

} // namespace

void ChatDialogPopulator::Describe(Fields<ChatDialogPopulator>& fields) {
    using Self = ChatDialogPopulator;
    // Some keys differ from the member names, for example "links" and "reports". A member can be
    // renamed freely, but a key must keep matching the data that it is read from.
    fields.Inherit<TabMetricsViewPopulator>()
        .Add("settings", &Self::settings)
        .Add("links", &Self::realmLinkMessageParser)
        .Add("joinGroupView", &Self::joinGroupView)
        .Add("profileMiniView", &Self::profileMiniView)
        .Add("privateChatView", &Self::privateChatView)
        .Add("createPrivateChatView", &Self::createPrivateChatView)
        .Add("selectFriendView", &Self::selectFriendView)
        .Add("globalField", &Self::globalChatInputField)
        .Add("groupField", &Self::groupChatInputField)
        .Add("crossGlobalField", &Self::crossGlobalChatInputField)
        .Add("reports", &Self::reportMessageBehaviour);
}

void ChatDialogPopulator::RuntimeInitialize() {
    using Self = ChatDialogPopulator;
    TabMetricsViewPopulator::RuntimeInitialize();
    AddCallback("on_avatar_clicked", &Self::OnViewProfile);
    AddCallback("on_create_private_chat", [this] { ViewManager::Instance().PresentView(createPrivateChatView); });
    AddCallback("on_view_private_chat",
                [this](const ListRef& args) { ViewManager::Instance().PresentView(privateChatView, args); });
    AddCallback("on_join_group", &Self::OnJoinGroup);
    AddCallback("on_message_clicked", &Self::OnShowMessageOptions);
    AddCallback("on_report_clicked", [this](const ListRef& args) { reportMessageBehaviour->OnReportClicked(args); });
    AddCallback("on_group_category_change", &Self::OnGroupCategoryChange);
    AddCallback("on_input_chat", &Self::OnInputChat);
    // Rows take their report state from `PopulateMessage` while they are being built, so showing a
    // changed state means building them again. The refresh does this for all three message lists.
    reportMessageBehaviour->Initialize(/*refresh=*/{this, &Self::OnMessagesUpdate});
    // No callback opens this view. The widget data carries its parameters instead.
    widgetData["select_friend_params"] = ViewLayerPairExtension::ToViewParams(selectFriendView);

    // Creates the sender of one channel and the callback that uses it. The limit is a pointer to a
    // `GameConfig` member and is looked up once, here; the sender then keeps the number, so a
    // later change in the configuration doesn't reach it.
    const auto addSender = [this](const char* callback, Channel channel, const Handle<NativeInputField>& field,
                                  const char* unfoldingStep, int GameConfig::* limit) {
        // The reference stays valid, because the map doesn't move its elements.
        const ChannelSender& sender =
            channelSenders.try_emplace(channel, channel, field, unfoldingStep, ConfigStore::Limit(limit)).first->second;
        // The callback refers to the sender inside `channelSenders`, so the entry must not be
        // removed while the callback can still run.
        AddCallback(callback, [&sender](const ListRef& args) { sender.Send(args[0].As<std::string>()); });
    };
    addSender("on_send_global_chat", Channel::Global, globalChatInputField, UnfoldingStep::GLOBAL_CHAT,
              &GameConfig::globalChatMaxLength);
    addSender("on_send_group_chat", Channel::Group, groupChatInputField, UnfoldingStep::GROUP_CHAT,
              &GameConfig::groupChatMaxLength);
    addSender("on_send_cross_global_chat", Channel::CrossGlobal, crossGlobalChatInputField,
              UnfoldingStep::CROSS_GLOBAL_CHAT, &GameConfig::crossGlobalChatMaxLength);
    // Comes after the senders have been added. Otherwise `PopulateCharacterCount` would find none
    // and mark each channel as having no character limit.
    PopulateChannels();
}

void ChatDialogPopulator::StartRuntimePopulating() {
    using Self = ChatDialogPopulator;
    ChatStore& chat = ChatStore::Instance();
    PrivateChatStore& conversations = PrivateChatStore::Instance();
    RelationshipStore& relationships = RelationshipStore::Instance();
    // Observed together with the message ids, because blocking a player can change which messages
    // are shown although the ids stay the same.
    auto& blockedUsers = BlockStore::Instance().blockedUsers;

    // `globalMessages` is the chat of the player's city, and `crossGlobalMessages` the chat of all cities.
    CallNowAndOnChange(&Self::OnGlobalMessagesUpdate, chat.globalMessages.idList, blockedUsers);
    CallNowAndOnChange(&Self::OnGroupChatsUpdate, chat.groupChats.idList, blockedUsers);
    CallNowAndOnChange(&Self::OnCrossGlobalChatUpdate, chat.crossGlobalMessages.idList, blockedUsers);
    // A preview depends on more than the conversation itself. Following a player, or a friend
    // coming online, must also refresh the list.
    CallNowAndOnChange(&Self::OnPrivateChatPreviewsUpdate, conversations.previewsByUser, conversations.users,
                       conversations.unreadCountsByUser, conversations.totalUnreadCount, relationships.followed,
                       relationships.onlineFriendIds, blockedUsers);
    CallNowAndOnChange(&Self::OnUnfoldingsUpdate, UnfoldingStore::Instance().userUnfoldings,
                       GroupStore::Instance().activeGroupId);
    // One call rebuilds the tabs of all the group's categories, so it is made once before the loop
    // and not once for each observed category.
    OnGroupAnnouncementsUpdate();
    for (auto& [category, announcements] : chat.announcementsByCategory) {
        // The group's tabs don't show global announcements, so changes to those need no rebuild.
        if (!AnnouncementExtension::IsGlobal(category))
            observations.Observe(announcements.idList, {this, &Self::OnGroupAnnouncementsUpdate});
    }

    onlineStatusPoll = StartRoutine(OnlineFriendStatusPollingUtils::PollOnlineStatus());
    // By now the lists show what the stores already hold, so earlier messages are visible while
    // these calls are still running.
    FetchMessages();
    FetchInbox();
}

void ChatDialogPopulator::FetchMessages() {
    // The function passes itself as the action to repeat, so a repeated attempt is tracked as a
    // new call and the list can show that it is loading again.
    const auto call = messageListStatus.TrackCall(/*repeatAfterFailure=*/{this, &ChatDialogPopulator::FetchMessages});
    ChatService::PollChat(/*force=*/true, {this, call.OnSuccess()}, {this, call.OnFailure()});
}

void ChatDialogPopulator::FetchInbox() {
    const auto call = inboxStatus.TrackCall(/*repeatAfterFailure=*/{this, &ChatDialogPopulator::FetchInbox});
    // The request's own retry is off, because `inboxStatus` is given the means to repeat the call
    // after a failure.
    PrivateChatAPI::GetInbox(/*limit=*/{}, /*offset=*/{}, PrivateChatStore::Instance().lastInboxTimestamp,
                             {this, call.OnSuccess()}, {this, call.OnFailure()}, /*retry=*/false);
}

void ChatDialogPopulator::StopRuntimePopulating() {
    // The exchange empties the member before the routine is stopped, so the member doesn't go on
    // referring to a stopped routine.
    StopRoutine(std::exchange(onlineStatusPoll, nullptr));
}

void ChatDialogPopulator::OnTabChanged(int selectedIndex) {
    // `OnUnfoldingsUpdate` reads this index back to choose the starting page, so the dialog can
    // open on the channel that was viewed last.
    ChatStore::Instance().lastChannelViewedIndex = selectedIndex;
    TabMetricsViewPopulator::OnTabChanged(selectedIndex);
}

void ChatDialogPopulator::PopulateChannels() {
    const ListRef tabs;
    // The order of the settings decides the page indexes. `OnUnfoldingsUpdate` relies on the chat
    // of all cities coming first, so a new order must be matched there.
    for (const Channel channel : settings->Channels()) {
        const DictionaryRef item =
            TabItem(static_cast<int>(channel), settings->GetChannelDisplaySetting(channel).tabTitle);
        // The view passes this channel back as the first argument of `OnInputChat`, before the
        // typed text.
        item["on_input_params"] = ListRef{channel};
        // Must precede the two populate calls below, which look up this entry with `at`.
        channelData[channel].tabItem = item;
        tabs.Add(item);
        PopulateCharacterCount(channel);
        // Must precede `ContentsOf` below. Once the category tabs exist, `ContentsOf` returns the
        // contents of the chat tab; before that, it would return those of the whole page, and the
        // loading state would end up in the wrong place.
        PopulateCategories(channel);
        // Lets the page show whether its messages are still being loaded.
        AwaitedList& loadingStatus = channel == Channel::PrivateMessage ? inboxStatus : messageListStatus;
        loadingStatus.Add(ContentsOf(channel));
    }
    widgetData["channel_list"] = tabs;
    UpdateTabData(tabs); // For the metrics.
}

void ChatDialogPopulator::PopulateCharacterCount(Channel channel) {
    const DictionaryRef& item = channelData.at(channel).tabItem;
    const auto sender = channelSenders.find(channel);
    item["has_character_limit"] = sender != channelSenders.end();
    // With a limit of 200, a text of 203 UTF-16 units gives -3 remaining characters and sets the
    // flag for an exceeded limit. Before the first input the length is 0, so the full limit is
    // shown.
    if (sender != channelSenders.end())
        sender->second.PopulateCharacterCount(item);
}

void ChatDialogPopulator::PopulateCategories(Channel channel) {
    const ChatDisplaySetting::ChannelDisplaySetting& setting = settings->GetChannelDisplaySetting(channel);
    // Leaves `categoryTabItems` empty, which is how `ContentsOf` recognizes a page without tabs.
    if (setting.announcementCategories.empty())
        return;
    ChannelData& data = channelData.at(channel);
    // The page of a channel with categories contains tabs instead of messages. Each tab has its own messages.
    const ListRef tabs = data.tabItem.At("contents").Get("content_list").AsList();
    // Stores the tab twice: under its key for later updates, and at the end of the list for the
    // view. The order of the calls therefore decides the tab indexes. The chat is added first and
    // gets index 0, which `OnGroupCategoryChange` depends on.
    const auto addTab = [&](int key, const LocalizedString& title) {
        const DictionaryRef item = TabItem(key, title);
        data.categoryTabItems[key] = item;
        tabs.Add(item);
    };
    // This tab contains the chat itself. `PopulateChannels` adds its contents to `messageListStatus`.
    addTab(CHAT_CATEGORY, setting.defaultCategoryDisplaySetting.tabTitle);
    for (const AnnouncementCategory category : setting.announcementCategories) {
        addTab(static_cast<int>(category), settings->GetCategoryDisplaySetting(category).tabTitle);
        // Works only after `addTab`, because `ContentsOf` looks up the category's new entry.
        messageListStatus.Add(ContentsOf(channel, static_cast<int>(category)));
    }
}

// Returns the dictionary that holds the rows of a channel or of one of its categories. On a page
// with tabs, the default category leads to the chat tab under key -1, and a category without a tab
// makes `at` throw. On a page without tabs, `category` is ignored and the page's own contents are
// returned.
DictionaryRef ChatDialogPopulator::ContentsOf(Channel channel, int category) {
    const ChannelData& data = channelData.at(channel);
    const DictionaryRef& item = data.categoryTabItems.empty() ? data.tabItem : data.categoryTabItems.at(category);
    return item.At("contents").AsDictionary();
}

// Serves as the refresh of the report behaviour. The store observers call the three updates
// separately; this path runs outside them, so it marks the view as dirty itself.
void ChatDialogPopulator::OnMessagesUpdate() {
    OnGlobalMessagesUpdate();
    OnGroupChatsUpdate();
    OnCrossGlobalChatUpdate();
    SetDirty();
}

void ChatDialogPopulator::OnGlobalMessagesUpdate() {
    PopulateMessages(Channel::Global, ChatStoreUtils::FilteredGlobalMessages(), /*canReport=*/true);
}

void ChatDialogPopulator::OnCrossGlobalChatUpdate() {
    PopulateMessages(Channel::CrossGlobal, ChatStoreUtils::FilteredCrossGlobalMessages(), /*canReport=*/true);
}

void ChatDialogPopulator::OnGroupChatsUpdate() {
    // Without `canReport`, the rows get neither a report state nor the parameters for tapping and
    // reporting.
    PopulateMessages(Channel::Group, ChatStoreUtils::FilteredGroupChats(), /*canReport=*/false);
}

void ChatDialogPopulator::PopulateMessages(Channel channel, const Messages& messages, bool canReport) {
    // If the channel has category tabs, these are the contents of the chat tab. Replacing their
    // list therefore leaves the tabs themselves in place.
    const DictionaryRef contents = ContentsOf(channel);
    contents["content_list"] =
        CreateRowsNewestFirst(messages, [&](const Ref<ChatMessage>& message) { return CreateRow(message, canReport); });
    // `messageListStatus` covers several lists, so it has to be told which one is empty.
    messageListStatus.SetIsEmpty(contents, messages.empty());
}

DictionaryRef ChatDialogPopulator::CreateRow(const Ref<ChatMessage>& message, bool canReport) const {
    const bool isOwn = message->userId == UserStore::Instance().UserId();
    const DictionaryRef row{{"cell_identifier", isOwn ? "chat_row_own" : "chat_row_other"},
                            {"data_identifier", message->id},
                            {"reporting_enabled", canReport},
                            {"is_cross_global_chat", ChatMessageExtension::IsCrossGlobalChat(*message)},
                            {"realm_number", message->userWorldId}};
    ChatWidgetDataFactory::PopulateChatMessage(row, message, *realmLinkMessageParser);
    if (canReport) {
        // The player can tap another player's message to select it. The view then shows the button "Report".
        reportMessageBehaviour->PopulateMessage(row, ReportSelectionIdOf(*message));
        // `OnShowMessageOptions` receives this message. The player's own messages get the
        // parameters too, and that function ignores taps on them.
        row["message_clicked_params"] = ListRef{message};
        // These are the arguments of `ReportMessageBehaviour::OnReportClicked`. Because of the last one, the player
        // must wait between two reports.
        row["report_clicked_params"] =
            ListRef{message->message,
                    message->timestamp,
                    SenderOrSubjectIdOf(*message),
                    /*profileWallOwnerId=*/nullptr,
                    ReportedMessageSource::CHAT,
                    /*lastReportTimestamp=*/ChatStore::Instance().lastReportedMessageTimestamp};
    }
    return row;
}

void ChatDialogPopulator::OnGroupAnnouncementsUpdate() {
    // `PopulateCategories` creates the tabs from the same setting, so each category here has its
    // tab. If there are no categories, the loop does nothing, and the chat's own rows aren't
    // overwritten.
    const auto& categories = settings->GetChannelDisplaySetting(Channel::Group).announcementCategories;
    for (const AnnouncementCategory category : categories) {
        // `NONE` stands for the tab with all announcements of the crew.
        const bool containsAll = category == AnnouncementCategory::NONE;
        // The combined tab has to change along with any single category, which is why all tabs are
        // rebuilt together. For a category other than `NONE`, the store must have an entry.
        const Messages announcements = containsAll
                                           ? ChatStoreUtils::CombineAnnouncements(/*global=*/false)
                                           : ChatStore::Instance().announcementsByCategory.at(category).Messages();
        const DictionaryRef contents = ContentsOf(Channel::Group, static_cast<int>(category));
        contents["content_list"] = CreateRowsNewestFirst(
            announcements, [&](const Ref<ChatMessage>& announcement) { return CreateAnnouncementRow(announcement); });
        messageListStatus.SetIsEmpty(contents, announcements.empty());
    }
}

DictionaryRef ChatDialogPopulator::CreateAnnouncementRow(const Ref<ChatMessage>& announcement) const {
    // The category comes from the announcement and not from the tab that shows it. In the tab with
    // all announcements, each row thus keeps the title and cell of its own category.
    const ChatDisplaySetting::CategoryDisplaySetting& setting = settings->GetCategoryDisplaySetting(
        AnnouncementExtension::GetAnnouncementCategory(*announcement, /*global=*/false));
    // A category without a cell of its own uses the common "announcement" cell.
    const std::string cell = setting.customItemPrefab.empty() ? "announcement" : setting.customItemPrefab;
    const DictionaryRef row{
        {"title_text", setting.itemTitle}, {"cell_identifier", cell}, {"data_identifier", announcement->id}};
    ChatWidgetDataFactory::PopulateAnnouncement(row, announcement, *settings);
    return row;
}

void ChatDialogPopulator::OnPrivateChatPreviewsUpdate() {
    const DictionaryRef& item = channelData.at(Channel::PrivateMessage).tabItem;
    // Takes the page's own contents without going through `ContentsOf`. The private channel must
    // therefore have no announcement categories, or the previews would be written into its list of
    // tabs.
    const DictionaryRef contents = item.At("contents").AsDictionary();
    const ListRef previews = contents.At("content_list").AsList();
    // Fills the existing list in place, unlike the message updates, which put a new list into the
    // contents. The emptiness checks below must come after it.
    PrivateChatWidgetDataFactory::PopulatePrivateMessagePreviews(previews);
    contents["is_empty"] = previews.IsEmpty();
    // If the list is empty, this also tells the view why, for example because it is still loading.
    inboxStatus.SetIsEmpty(previews.IsEmpty());
    item["tab_badge_count"] = PrivateChatStoreUtils::GetAggregateBadgeCount();
}

void ChatDialogPopulator::OnUnfoldingsUpdate() {
    const bool isInGroup = GroupService::IsInGroup();
    const bool canCrossGlobalChat = UnfoldingService::IsUnfolded(UnfoldingStep::CROSS_GLOBAL_CHAT);
    // Page 0 is the chat of all cities.
    const int lastPage = ChatStore::Instance().lastChannelViewedIndex;
    // If page 0 was viewed last but is still locked, the dialog opens on page 1. If it is
    // unlocked, 0 stays 0, and another page such as 2 is kept in either case.
    const int startingPage = lastPage == 0 && !canCrossGlobalChat ? 1 : lastPage;
    widgetData["is_in_group"] = isInGroup;
    widgetData["can_join_group"] = UnfoldingService::IsUnfolded(UnfoldingStep::GROUP);
    widgetData["can_global_chat"] = UnfoldingService::IsUnfolded(UnfoldingStep::GLOBAL_CHAT);
    widgetData["can_cross_global_chat"] = canCrossGlobalChat;
    // Needs both the membership and the unlocked step. This is why the function also observes
    // `activeGroupId`: joining or leaving a group changes the result without any new unfolding.
    widgetData["can_group_chat"] = isInGroup && UnfoldingService::IsUnfolded(UnfoldingStep::GROUP_CHAT);
    widgetData["starting_page_index"] = startingPage;
}

// The clicked avatar can belong to a message row or to a user, so the value is tried as each type
// in turn. A value that is neither opens nothing.
void ChatDialogPopulator::OnViewProfile(int /*avatarId*/, const Value& messageOrUser) {
    if (const auto message = messageOrUser.AsOrDefault<Ref<ChatMessage>>()) {
        // A message that is neither from nor about a player has no profile to show.
        if (SenderOrSubjectIdOf(*message))
            ViewManager::Instance().PresentView(profileMiniView, ProfileMiniPopulator::BuildArgs(*message));
    } else if (const auto user = messageOrUser.AsOrDefault<Ref<User>>()) {
        ViewManager::Instance().PresentView(profileMiniView, ProfileMiniPopulator::BuildArgs(user));
    }
}

void ChatDialogPopulator::OnJoinGroup() {
    // The call returns true if the step is still locked, and has then shown the player a view
    // about it. The dialog for joining a group opens only if it returns false.
    if (!UIUnfoldingService::DisplayViewIfNotUnfolded(UnfoldingStep::GROUP))
        ViewManager::Instance().PresentView(joinGroupView);
}

void ChatDialogPopulator::OnShowMessageOptions(const Ref<ChatMessage>& message) {
    const std::optional<int> userId = SenderOrSubjectIdOf(*message);
    // Ignores messages without a player and those from or about the player themselves. The
    // selection must use the same id function as `CreateRow`, or a message of the chat of all
    // cities would not match its row.
    if (userId && userId != UserStore::Instance().UserId())
        reportMessageBehaviour->SetSelectedMessageId(ReportSelectionIdOf(*message));
}

void ChatDialogPopulator::OnGroupCategoryChange(int selectedIndex) {
    const DictionaryRef& channelTab = channelData.at(Channel::Group).tabItem;
    const ListRef categoryTabs = channelTab.At("contents").Get("content_list").AsList();
    // Exactly one tab is toggled if the index is in range: with three tabs and index 1, the flags
    // become false, true, false.
    for (int index = 0; index < categoryTabs.Count(); ++index)
        categoryTabs[index].AsDictionary()["is_toggled"] = index == selectedIndex;
    // Hides the input field while the player reads the announcements, because a message that they write would not
    // appear among them.
    channelTab["is_reading_news"] = selectedIndex > 0;
    SetDirty();
}

void ChatDialogPopulator::OnInputChat(int channel, const std::string& text) {
    // Measures the text before the count is written, so the view gets the new length. `Send`
    // relies on this measurement too. The channel must have a sender, because `at` throws for one
    // without.
    channelSenders.at(static_cast<Channel>(channel)).OnInput(text);
    PopulateCharacterCount(static_cast<Channel>(channel));
    SetDirty();
}

// The class is local to this source, so no registration function elsewhere can name it. This
// object at namespace scope supplies the registration instead.
const Registration chatDialogPopulator([](TypeRegistry& types) { types.Add<ChatDialogPopulator>(); });

} // namespace Pellory
