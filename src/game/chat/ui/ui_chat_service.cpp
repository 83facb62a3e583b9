/*
 * Maps each reason for reporting a message to an English text, which passes through
 * `LocalizedString` before callers receive it as a plain string.
 */
#include "game/chat/ui/ui_chat_service.h"

#include "foundation/localization/localized_string.h"

namespace Pellory {
namespace {

LocalizedString TextOf(ReportedMessageReason reason) {
    switch (reason) {
    case ReportedMessageReason::INAPPROPRIATE_OR_EXPLICIT_CONTENT: return "Inappropriate/Explicit Content";
    case ReportedMessageReason::HARASSMENT_BULLYING: return "Harassment/Bullying";
    case ReportedMessageReason::SOLICITING_UNDERAGE_USERS: return "Soliciting underage users";
    case ReportedMessageReason::EXCESS_PROFANITY: return "Excess profanity";
    case ReportedMessageReason::DEFAMATION_AND_IMPERSONATION: return "Defamation and Impersonation";
    case ReportedMessageReason::SOLICITING_ILLEGAL_TRANSACTIONS: return "Soliciting illegal transactions";
    case ReportedMessageReason::EXCESS_SPAMMING: return "Excess Spamming";
    }
    // Reached only by a value outside the enumerators, such as one cast from an unknown number.
    // The switch has no default case, so that compilers can warn about an enumerator without a
    // text.
    return "";
}

} // namespace

std::string UIChatService::GetReportedMessageReasonString(ReportedMessageReason reason) {
    return TextOf(reason);
}

} // namespace Pellory
