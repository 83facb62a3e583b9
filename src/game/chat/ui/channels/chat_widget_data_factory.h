#pragma once

#include "runtime/value.h"

namespace Pellory {

class ChatDisplaySetting;
class RealmLinkMessageParser;
struct ChatMessage;

/// Fills the widget data of the cells that show chat messages and announcements.
class ChatWidgetDataFactory {
public:
    static void PopulateChatMessage(const DictionaryRef& row, const Ref<ChatMessage>& message,
                                    const RealmLinkMessageParser& links);
    static void PopulateAnnouncement(const DictionaryRef& row, const Ref<ChatMessage>& announcement,
                                     const ChatDisplaySetting& settings);
};

} // namespace Pellory
