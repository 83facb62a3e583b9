#include "game/chat/ui/mail/announcement_detail_populator.h"

#include "foundation/localization/localization_utility.h"
#include "game/chat/model/mail_store.h"
#include "game/core/records/player_text.h"
#include "net/remote_client_utility.h"
#include "runtime/text.h"

namespace Pellory {
namespace {

/// Rich text. Only the operator's own mails may have markup.
std::string MessageOf(const Mail& mail) {
    return mail.type == MailType::SYSTEM_MAIL ? std::string(Trim(mail.data->message))
                                              : PlayerText::Escape(mail.data->MessagePreview());
}

} // namespace

void AnnouncementDetailPopulator::StartRuntimePopulating() {
    if (!mail)
        return;
    widgetData["title_text"] = Trim(mail->data->subject);
    widgetData["message_text"] = MessageOf(*mail);
    widgetData["time_text"] = LocalizationUtility::TimestampToTimeSince(mail->timestamp);
    SetDirty();
    MailAPI::MarkMailRead(
        mail->id, [mail = mail](const Value&) { MailStore::Instance().OnMarkMailRead(mail); },
        &RemoteClientUtility::LogFailure, /*retry=*/true);
}

} // namespace Pellory
