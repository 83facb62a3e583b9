#pragma once

#include "engine/assets/asset.h"
#include "foundation/localization/localized_string.h"
#include "game/chat/model/announcement_extension.h"
#include "game/chat/ui/ui_chat_service.h"
#include "runtime/dictionary.h"

namespace Pellory {

/// The pages of the chat and what they are called: `data/settings/chat_display.xml`.
class ChatDisplaySetting : public Asset {
public:
    struct CategoryDisplaySetting {
        LocalizedString tabTitle;
        /// Stands on each of its announcements.
        LocalizedString itemTitle;
        /// The cell that shows them; empty for "announcement".
        std::string customItemPrefab;

        static void Describe(Fields<CategoryDisplaySetting>& fields);
    };

    struct ChannelDisplaySetting {
        LocalizedString tabTitle;
        /// Each gets a tab beside that of the chat. `NONE` stands for all of them together.
        std::vector<AnnouncementCategory> announcementCategories;
        /// Of the chat's own tab.
        CategoryDisplaySetting defaultCategoryDisplaySetting;

        static void Describe(Fields<ChannelDisplaySetting>& fields);
    };

    /// In the order of the pages, which is that of their numbers.
    const std::vector<UIChatChannel>& Channels() const { return channels; }
    const ChannelDisplaySetting& GetChannelDisplaySetting(UIChatChannel channel) const;
    /// That of `NONE` for a category without one.
    const CategoryDisplaySetting& GetCategoryDisplaySetting(std::optional<AnnouncementCategory> category) const;

    /// Rich text.
    std::string GetAnnouncementMessage(const ChatMessage& announcement) const;

    static void Describe(Fields<ChatDisplaySetting>& fields);

private:
    std::vector<UIChatChannel> channels;
    Dictionary<UIChatChannel, ChannelDisplaySetting> channelDisplaySettings;
    Dictionary<AnnouncementCategory, CategoryDisplaySetting> announcementCategoryDisplaySettings;
    // In these three, {0} is the member's name.
    LocalizedString groupMemberJoinedMessageFormat;
    LocalizedString groupMemberLeftMessageFormat;
    LocalizedString groupMemberKickedMessageFormat;
};

} // namespace Pellory
