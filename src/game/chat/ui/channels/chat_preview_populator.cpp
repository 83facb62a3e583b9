#include "engine/canvas/rect_transform.h"
#include "engine/data/type_registry.h"
#include "engine/math/color.h"
#include "engine/math/ease.h"
#include "foundation/localization/localized_string.h"
#include "foundation/ui/color_extension.h"
#include "game/chat/model/block_store.h"
#include "game/chat/model/chat_store.h"
#include "game/chat/model/chat_store_utils.h"
#include "game/chat/model/private_chat_store.h"
#include "game/chat/model/private_chat_store_utils.h"
#include "game/chat/records/chat_message.h"
#include "game/chat/ui/ui_chat_service.h"
#include "game/common/pellory_view_constants.h"
#include "game/common/unfolding/unfolding_service.h"
#include "game/common/unfolding/unfolding_store.h"
#include "game/core/records/player_text.h"
#include "game/core/records/user.h"
#include "game/core/stores/user_store.h"
#include "runtime/fields.h"
#include "ui/views/view_manager.h"
#include "ui/widgets/child_widget_populator.h"
#include "ui/widgets/collections/enhanced_grid_widget.h"

#include <ranges>

namespace Pellory {
namespace {

/// Shows the latest chat messages in the HUD. One tab has the messages of all channels, and each channel has its own
/// tab.
class ChatPreviewPopulator final : public ChildWidgetPopulator {
    using Channel = UIChatService::Channel;

public:
    static void Describe(Fields<ChatPreviewPopulator>& fields);

private:
    void RegisterCallbacks() override;
    void RuntimeInitialize() override;
    void StartRuntimePopulating() override;
    void OnLateUpdate() override;

    void OnMessagesUpdate();
    void OnUnfoldingsUpdate();

    template <class Messages>
    void FillRows(const ListRef& rows, const Messages& messages) const;
    DictionaryRef CreateRow(const Ref<Object>& message) const;
    DictionaryRef CreateRow(const ChatMessage& message) const;
    DictionaryRef CreateRow(const PrivateMessage& message) const;

    void OnAfterReload(const Handle<EnhancedGridWidget>& grid);
    void OnLineClicked(int page, int otherUserId);

    /// The chat preview is hidden if it is narrower than this.
    float minimumWidth = 0;
    Ease scrollTweenType = Ease::Linear;
    float scrollTweenTime = 0.25f;
    // This and the next three fields are the colors of the senders' names in each channel.
    Color globalColor = Color::White();
    Color groupColor = Color::White();
    Color privateColor = Color::White();
    Color crossGlobalColor = Color::White();

    /// Maps every message to the widget data of its cell. The oldest message is first.
    Dictionary<Ref<Object>, DictionaryRef> rowsByMessage;
    // The cells of each tab, the newest first.
    const ListRef combinedMessageDataList;
    const ListRef globalMessageDataList;
    const ListRef groupChatDataList;
    const ListRef privateMessageDataList;
    const ListRef crossGlobalMessageDataList;
};

DictionaryRef TabItem(const LocalizedString& title, const ListRef& rows) {
    return {{"tab_title", title}, {"contents", DictionaryRef{{"content_list", rows}}}};
}

/// Returns the sender's name and the message as one line of rich text. Tags in the name have no effect.
std::string FormatLine(Color color, const std::string& username, const std::string& richText) {
    return Format("<color=#{0}>{1}:</color> {2}", ColorExtension::ToHex(color), PlayerText::Escape(username),
                  PlayerText::OnOneLine(richText));
}

std::string NameOfSender(const PrivateMessage& message) {
    const UserStore& users = UserStore::Instance();
    const Ref<User> sender =
        message.fromUserId == users.UserId() ? users.GetGameUser() : PrivateChatStoreUtils::GetUser(message.fromUserId);
    return sender ? UserExtension::GetFormattedUsername(*sender) : "";
}

} // namespace

void ChatPreviewPopulator::Describe(Fields<ChatPreviewPopulator>& fields) {
    using Self = ChatPreviewPopulator;
    fields.Inherit<ChildWidgetPopulator>()
        .Add("minimumWidth", &Self::minimumWidth)
        .Add("scrollEase", &Self::scrollTweenType)
        .Add("scrollSeconds", &Self::scrollTweenTime)
        .Add("globalColor", &Self::globalColor)
        .Add("groupColor", &Self::groupColor)
        .Add("privateColor", &Self::privateColor)
        .Add("crossGlobalColor", &Self::crossGlobalColor);
}

void ChatPreviewPopulator::RegisterCallbacks() {
    AddCallback("on_after_reload", &ChatPreviewPopulator::OnAfterReload);
    AddCallback("on_line_clicked", &ChatPreviewPopulator::OnLineClicked);
}

void ChatPreviewPopulator::RuntimeInitialize() {
    widgetData["has_room"] = false;
    widgetData["tabs"] = ListRef{TabItem("All", combinedMessageDataList), TabItem("City", globalMessageDataList),
                                 TabItem("Crew", groupChatDataList), TabItem("DMs", privateMessageDataList),
                                 TabItem("World", crossGlobalMessageDataList)};
}

void ChatPreviewPopulator::StartRuntimePopulating() {
    using Self = ChatPreviewPopulator;
    ChatStore& chat = ChatStore::Instance();
    auto& previews = PrivateChatStore::Instance().previewsByUser;
    auto& users = PrivateChatStore::Instance().users;
    auto& blockedUsers = BlockStore::Instance().blockedUsers;
    CallNowAndOnChange(&Self::OnMessagesUpdate, chat.globalMessages.idList, chat.groupChats.idList,
                       chat.crossGlobalMessages.idList, previews, users, blockedUsers);
    CallNowAndOnChange(&Self::OnUnfoldingsUpdate, UnfoldingStore::Instance().userUnfoldings);
}

void ChatPreviewPopulator::OnLateUpdate() {
    const bool hasRoom = GetComponent<RectTransform>()->Size().x >= minimumWidth;
    if (widgetData.Get("has_room") != Value(hasRoom)) {
        widgetData["has_room"] = hasRoom;
        SetDirty();
    }
    ChildWidgetPopulator::OnLateUpdate();
}

void ChatPreviewPopulator::OnMessagesUpdate() {
    const Dictionary<Ref<Object>, DictionaryRef> previousRows = std::exchange(rowsByMessage, {});
    for (const Ref<Object>& message : ChatStoreUtils::CombineChatMessages()) {
        // The row of a channel's message never changes, so it is reused. The row of a private message is created
        // again, because the sender may have changed their name.
        const DictionaryRef* row = message.Is<PrivateMessage>() ? nullptr : previousRows.Find(message);
        rowsByMessage.Set(message, row ? *row : CreateRow(message));
    }
    // The messages are still sorted by time, because a `Dictionary` keeps the order in which its keys were added.
    const std::vector<Ref<Object>> allMessages = rowsByMessage.Keys();
    FillRows(combinedMessageDataList, allMessages);
    FillRows(globalMessageDataList, ChatStoreUtils::FilteredGlobalMessages());
    FillRows(groupChatDataList, ChatStoreUtils::FilteredGroupChats());
    FillRows(crossGlobalMessageDataList, ChatStoreUtils::FilteredCrossGlobalMessages());
    FillRows(privateMessageDataList, ChatStoreUtils::PrivatePreviews());
    widgetData["is_empty"] = combinedMessageDataList.IsEmpty();
}

void ChatPreviewPopulator::OnUnfoldingsUpdate() {
    widgetData["can_cross_global_chat"] = UnfoldingService::IsUnfolded(UnfoldingStep::CROSS_GLOBAL_CHAT);
}

/// Fills `rows` with the rows of the messages in reverse order, so that the newest message is first.
template <class Messages>
void ChatPreviewPopulator::FillRows(const ListRef& rows, const Messages& messages) const {
    rows.Clear();
    for (const auto& message : std::views::reverse(messages))
        rows.Add(rowsByMessage.At(message));
}

DictionaryRef ChatPreviewPopulator::CreateRow(const Ref<Object>& message) const {
    if (const auto privateMessage = message.As<PrivateMessage>())
        return CreateRow(*privateMessage);
    return CreateRow(*message.As<ChatMessage>());
}

DictionaryRef ChatPreviewPopulator::CreateRow(const ChatMessage& message) const {
    const bool isGroup = dynamic_cast<const GroupChat*>(&message) != nullptr;
    // "Global" is the chat of the player's city, and "cross global" that of all cities.
    const bool isCrossGlobal = ChatMessageExtension::IsCrossGlobalChat(message);
    const Color color = isGroup ? groupColor : isCrossGlobal ? crossGlobalColor : globalColor;
    const Channel channel = isGroup ? Channel::Group : isCrossGlobal ? Channel::CrossGlobal : Channel::Global;
    return {{"data_identifier", Format("{0}:{1}", isGroup ? "GroupChat" : "GlobalMessage", message.id)},
            {"username_message_text", FormatLine(color, message.username, /*richText=*/message.ConvertedMessage())},
            {"line_params", ListRef{channel, /*otherUserId=*/0}},
            {"is_global", !isGroup && !isCrossGlobal},
            {"is_group", isGroup},
            {"is_private", false},
            {"is_cross_global", isCrossGlobal}};
}

DictionaryRef ChatPreviewPopulator::CreateRow(const PrivateMessage& message) const {
    const bool isOwn = message.fromUserId == UserStore::Instance().UserId();
    return {{"data_identifier", Format("PrivateMessage:{0}", message.id)},
            {"username_message_text",
             FormatLine(privateColor, NameOfSender(message), /*richText=*/message.ConvertedMessage())},
            {"line_params", ListRef{Channel::PrivateMessage, isOwn ? message.toUserId : message.fromUserId}},
            {"is_global", false},
            {"is_group", false},
            {"is_private", true},
            {"is_cross_global", false}};
}

void ChatPreviewPopulator::OnAfterReload(const Handle<EnhancedGridWidget>& grid) {
    // If the channel has no messages yet, the list is empty, and there is no cell to scroll to.
    if (!grid->DataList().IsEmpty())
        grid->JumpToDataIndex(0, {.ease = scrollTweenType, .seconds = scrollTweenTime});
}

/// Opens the chat dialog on the page of the message's channel. For a private message, opens the conversation itself,
/// because the chat dialog lists only conversations with friends.
void ChatPreviewPopulator::OnLineClicked(int page, int otherUserId) {
    ChatStore::Instance().lastChannelViewedIndex = page;
    if (otherUserId)
        ViewManager::Instance().PresentView(PelloryViewConstants::Instance().viewPrivateChatDialog, {otherUserId});
    else
        GetCallback("on_chat_clicked").InvokeIfSet({});
}

const Registration chatPreviewPopulator([](TypeRegistry& types) { types.Add<ChatPreviewPopulator>(); });

} // namespace Pellory
