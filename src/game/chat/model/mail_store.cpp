#include "game/chat/model/mail_store.h"

#include "app/base_application.h"
#include "game/core/api/answered_path.h"
#include "game/core/api/poll_api.h"
#include "net/remote_client.h"

#include <algorithm>

namespace Pellory {

MailStore::MailStore() {
    storeTrx.AddAll(mails, unreadCount);
    BaseApplication::Instance().GetRemoteClient().AddResponseHookWithRequest("mails",
                                                                             {this, &MailStore::OnMailsUpdate});
}

void MailStore::OnMarkMailRead(const Ref<Mail>& mail) {
    if (!mails.Contains(mail->id) || mail->data->read)
        return;
    const TransactionScope transaction(storeTrx);
    mail->data->read = true;
    // Notifies the observers although the object is still the same.
    mails.Put(mail->id, mail, /*forceDiff=*/true);
    UpdateUnreadCount();
}

void MailStore::OnMailsUpdate(const std::vector<Ref<Mail>>& received, const std::optional<RequestView>& request) {
    const bool isPoll = IsAnswerTo(PollAPI::mailPath, request);
    for (const Ref<Mail>& mail : received) {
        // Leaves out a mail without data, because it has nothing to show.
        if (mail->data)
            mails.Put(mail->id, mail);
        // The next poll asks for the mails after the last polled one. A pushed mail doesn't count, because earlier ones
        // may still be missing.
        if (isPoll)
            lastId = std::max(lastId, mail->id);
    }
    UpdateUnreadCount();
}

void MailStore::UpdateUnreadCount() {
    const auto isUnread = [](const Ref<Mail>& mail) { return !mail->data->read; };
    unreadCount.SetVal(static_cast<int>(std::ranges::count_if(mails.Values(), isUnread)));
}

void MailAPI::MarkMailRead(int mailId, RemoteSuccessCallback<> success, RemoteFailureCallback<> failure, bool retry) {
    Call("game/message/mark_mail_read/", {{"mail_id", mailId}}, success, failure, OverSocket(retry));
}

} // namespace Pellory
