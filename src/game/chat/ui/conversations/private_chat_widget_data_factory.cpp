/*
 * Turns messages and users from the chat stores into the dictionaries that list cells show. One
 * path fills the row of a message in an open conversation; the other fills a whole list of
 * conversation previews, keeping only friends who aren't blocked. Each path writes the same keys
 * whatever its input, so a reused row keeps no values of the conversation it showed before.
 */
#include "game/chat/ui/conversations/private_chat_widget_data_factory.h"

#include "foundation/localization/localization_utility.h"
#include "game/chat/model/block_store.h"
#include "game/chat/model/private_chat_store.h"
#include "game/chat/model/private_chat_store_utils.h"
#include "game/chat/model/relationship_store.h"
#include "game/common/ui/widgets/avatar_widget_populator.h"
#include "game/core/records/player_text.h"
#include "game/core/records/user.h"

namespace Pellory {
namespace {

// An unknown user gets avatar id 0 and a null context, for which
// `PrivateChatPopulator::OnAvatarClicked` checks.
DictionaryRef AvatarOf(const Ref<User>& user) {
    return AvatarWidgetPopulator::PopulateWidgetData(user ? user->avatarId : 0, /*context=*/user);
}

std::string ShortTimeSince(const PrivateMessage& message) {
    return LocalizationUtility::TimestampToTimeSince(message.timestamp, /*shorten=*/true);
}

} // namespace

void PrivateChatWidgetDataFactory::PopulatePrivateMessage(const DictionaryRef& row, const PrivateMessage& message,
                                                          const Ref<User>& fromUser) {
    row["username_text"] = fromUser ? UserExtension::GetFormattedUsername(*fromUser) : "";
    row["avatar"] = AvatarOf(fromUser);
    row["message_text"] = message.ConvertedMessage();
    row["message_time_text"] = ShortTimeSince(message);
    row["is_cross_global_chat"] = false;
}

void PrivateChatWidgetDataFactory::PopulatePrivateMessagePreviews(const ListRef& rows) {
    std::vector<int> userIds = PrivateChatStoreUtils::SortedPreviewUserIds();
    // Must come before the resize below, since rows and ids are matched by index. The remaining
    // ids keep their order.
    std::erase_if(userIds, [](int userId) { return !ShouldShowMessageFromUser(userId); });
    // Fills the existing rows again, and only adds or removes rows at the end.
    rows.Items().resize(userIds.size());
    const PrivateChatStore& store = PrivateChatStore::Instance();
    for (int i = 0; i < rows.Count(); ++i) {
        // Rows that were just appended aren't dictionaries yet. With 3 old rows and 5
        // conversations, rows 3 and 4 get theirs here.
        if (!rows[i].IsDictionary())
            rows[i] = DictionaryRef();
        const DictionaryRef row = rows[i].AsDictionary();
        const int userId = userIds[i];
        // Each id needs a preview in the store, but its user may be unknown, which leaves the name
        // and tag empty.
        PopulatePrivateMessagePreview(row, userId, PrivateChatStoreUtils::GetUser(userId),
                                      *store.previewsByUser.At(userId), store.unreadCountsByUser.Get(userId));
        row["cell_identifier"] = "chat_row_private";
        row["data_identifier"] = userId;
    }
}

void PrivateChatWidgetDataFactory::PopulatePrivateMessagePreview(const DictionaryRef& row, int otherUserId,
                                                                 const Ref<User>& otherUser,
                                                                 const PrivateMessage& preview, int unreadCount) {
    row["username_text"] = otherUser ? otherUser->username : "";
    row["group_tag_text"] = otherUser ? otherUser->groupTag : "";
    // Derived from the tag, so a user with an empty tag counts as being in no group.
    row["is_in_group"] = otherUser && !otherUser->groupTag.empty();
    row["avatar"] = AvatarOf(otherUser);
    row["is_online"] = RelationshipStore::Instance().onlineFriendIds.Contains(otherUserId);
    // The message is converted to rich text, in which sprite tags can stand for emoji.
    row["last_message_text"] = PlayerText::OnOneLine(preview.ConvertedMessage());
    row["last_message_time_text"] = ShortTimeSince(preview);
    row["is_unread"] = unreadCount > 0;
    row["badge_text"] = LocalizationUtility::FormatDecimal(unreadCount);
    // The single argument of the conversation's view, which `PrivateChatPopulator::RuntimeSetup`
    // reads as the other player's id.
    row["view_private_chat_params"] = ListRef{otherUserId};
}

bool PrivateChatWidgetDataFactory::ShouldShowMessageFromUser(int userId) {
    // Null if the player doesn't follow this user, who then can't be a friend.
    const Ref<Relationship> followed = RelationshipStore::Instance().followed.Get(userId);
    return followed && RelationshipExtension::IsFriend(*followed) && !BlockStoreUtils::IsBlockedUser(userId);
}

} // namespace Pellory
