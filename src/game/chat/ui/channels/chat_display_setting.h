#pragma once

#include "engine/assets/asset.h"
#include "foundation/localization/localized_string.h"
#include "game/chat/model/announcement_extension.h"
#include "game/chat/ui/ui_chat_service.h"
#include "runtime/dictionary.h"

namespace Pellory {

/// The pages and tabs of the chat, with their titles. The values are in `data/settings/chat_display.xml`.
class ChatDisplaySetting : public Asset {
public:
    struct CategoryDisplaySetting {
        LocalizedString tabTitle;
        /// The title of every announcement of this category.
        LocalizedString itemTitle;
        /// The identifier of the cell that shows an announcement. Empty means "announcement".
        std::string customItemPrefab;

        static void Describe(Fields<CategoryDisplaySetting>& fields);
    };

    struct ChannelDisplaySetting {
        LocalizedString tabTitle;
        /// The channel has a tab for each of these categories of announcements. The tab for `NONE` contains all
        /// announcements of the channel.
        std::vector<AnnouncementCategory> announcementCategories;
        /// The settings of the tab with the chat messages, such as its title.
        CategoryDisplaySetting defaultCategoryDisplaySetting;

        static void Describe(Fields<ChannelDisplaySetting>& fields);
    };

    /// The channels in the order of their pages. It must be the order of `UIChatChannel`, because other code uses the
    /// number of a channel as the index of its page.
    const std::vector<UIChatChannel>& Channels() const { return channels; }
    const ChannelDisplaySetting& GetChannelDisplaySetting(UIChatChannel channel) const;
    /// Returns the texts and the cell for announcements of this category. If `category` is null or has no setting of
    /// its own, returns the setting of `NONE`.
    const CategoryDisplaySetting& GetCategoryDisplaySetting(std::optional<AnnouncementCategory> category) const;

    /// Returns the announcement's text as rich text.
    std::string GetAnnouncementMessage(const ChatMessage& announcement) const;

    static void Describe(Fields<ChatDisplaySetting>& fields);

private:
    std::vector<UIChatChannel> channels;
    Dictionary<UIChatChannel, ChannelDisplaySetting> channelDisplaySettings;
    Dictionary<AnnouncementCategory, CategoryDisplaySetting> announcementCategoryDisplaySettings;
    // In this and the next two texts, {0} is the member's name.
    LocalizedString groupMemberJoinedMessageFormat;
    LocalizedString groupMemberLeftMessageFormat;
    LocalizedString groupMemberKickedMessageFormat;
};

} // namespace Pellory
