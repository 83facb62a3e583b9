/*
 * Defines the chat channels and the sources and reasons of message reports, with a static lookup
 * that turns a reason into text.
 */
#pragma once

#include "runtime/enum_names.h"

#include <string>

namespace Pellory {

NAMED_ENUM(UIChatChannel, CrossGlobal, Global, Group, PrivateMessage);

enum class ReportedMessageSource { CHAT, WALL };

// A new reason also needs a case in `TextOf`, or it gets the fallback after the switch.
NAMED_ENUM(ReportedMessageReason, INAPPROPRIATE_OR_EXPLICIT_CONTENT, HARASSMENT_BULLYING, SOLICITING_UNDERAGE_USERS, EXCESS_PROFANITY, DEFAMATION_AND_IMPERSONATION, SOLICITING_ILLEGAL_TRANSACTIONS, EXCESS_SPAMMING);

class UIChatService {
public:
    using Channel = UIChatChannel;

    static std::string GetReportedMessageReasonString(ReportedMessageReason reason);
};

} // namespace Pellory
