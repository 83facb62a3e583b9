/*
 * Ties mails to their server keys and derives the preview text of a mail. A `Mail` is the
 * envelope, and its `data` holds the content, where `parentMessage` can link to a further
 * `MailData`.
 */
#include "game/chat/records/mail.h"

#include "game/core/records/player_text.h"
#include "runtime/fields.h"
#include "runtime/text.h"

namespace Pellory {

const std::string& MailData::MessagePreview() const {
    // Trimming comes last, because removing a tag can expose white space that it enclosed. The
    // result is kept, so later changes to `message` don't show.
    if (!messagePreview)
        messagePreview = Trim(PlayerText::WithoutTags(message));
    return *messagePreview;
}

void MailData::Describe(Fields<MailData>& fields) {
    fields.Add("sender_user_id", &MailData::senderUserId)
        .Add("sender_username", &MailData::senderUsername)
        .Add("subject", &MailData::subject)
        .Add("message", &MailData::message)
        .Add("read", &MailData::read)
        .Add("replied", &MailData::replied)
        .Add("timestamp", &MailData::timestamp)
        .Add("parent_message", &MailData::parentMessage);
}

void Mail::Describe(Fields<Mail>& fields) {
    fields.Add("id", &Mail::id).Add("type", &Mail::type).Add("data", &Mail::data).Add("timestamp", &Mail::timestamp);
}

} // namespace Pellory
