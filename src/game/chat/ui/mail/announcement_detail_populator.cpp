#include "engine/data/type_registry.h"
#include "foundation/localization/localization_utility.h"
#include "game/chat/model/mail_store.h"
#include "game/chat/records/mail.h"
#include "game/common/ui/view_widget_populator.h"
#include "game/core/records/player_text.h"
#include "net/remote_client_utility.h"
#include "runtime/text.h"

namespace Pellory {
namespace {

/// Shows a mail, and marks it as read.
class AnnouncementDetailPopulator final : public ViewWidgetPopulator {
private:
    void RuntimeSetup(const ListRef& args) override { mail = args.Get(0).AsOrDefault<Ref<Mail>>(); }
    void StartRuntimePopulating() override;

    Ref<Mail> mail;
};

/// Returns the mail's text as rich text. Markup tags only take effect in system mails, because other mails may be
/// written by players.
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

const Registration announcementDetailPopulator([](TypeRegistry& types) { types.Add<AnnouncementDetailPopulator>(); });

} // namespace Pellory
