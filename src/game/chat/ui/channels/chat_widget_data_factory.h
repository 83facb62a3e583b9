#pragma once

#include "runtime/value.h"

namespace Pellory {

class ChatDisplaySetting;
class RealmLinkMessageParser;
struct ChatMessage;

/// What the rows of the chat show.
class ChatWidgetDataFactory {
public:
    static void PopulateChatMessage(const ValueDictionary& row, const Ref<ChatMessage>& message,
                                    const RealmLinkMessageParser& links);
    static void PopulateAnnouncement(const ValueDictionary& row, const Ref<ChatMessage>& announcement,
                                     const ChatDisplaySetting& settings);
};

} // namespace Pellory
