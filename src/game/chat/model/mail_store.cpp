#include "game/chat/model/mail_store.h"

namespace Pellory {

MailStore::MailStore() {
    storeTrx.AddAll(mails, unreadCount);
    AddResponseHook("mails", {this, &MailStore::OnMailsUpdate});
}

void MailStore::OnMarkMailRead(const Ref<Mail>& mail) {
    if (!mails.Contains(mail->id) || mail->data->read)
        return;
    const TransactionScope transaction(storeTrx);
    mail->data->read = true;
    mails.Put(mail->id, mail, true);
    UpdateUnreadCount();
}

void MailStore::OnMailsUpdate(const std::vector<Ref<Mail>>& received) {
    for (const Ref<Mail>& mail : received) {
        if (!mail)
            continue;
        if (mail->data)
            mails.Put(mail->id, mail);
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
