#pragma once

#include "app/stores/base_store.h"
#include "game/chat/records/mail.h"
#include "net/base_api.h"
#include "observation/observable_dictionary.h"

namespace Pellory {

/// The mails that the client has received since it started.
class MailStore : public BaseStore<MailStore> {
public:
    MailStore();

    void OnMarkMailRead(const Ref<Mail>& mail);

    /// The keys are mail ids. The `data` of a mail is never null.
    ObservableDictionary<int, Ref<Mail>> mails;
    ObservableObject<int> unreadCount;
    /// The id of the newest mail that a poll has brought. The next poll asks for the mails after it. Pushes don't
    /// change this id, because earlier mails may still be missing then.
    int lastId = 0;

private:
    void OnMailsUpdate(const std::vector<Ref<Mail>>& received, const std::optional<RequestView>& request);
    void UpdateUnreadCount();
};

/// The server calls about mails. When `MarkMailRead` succeeds, the caller must pass the mail to
/// `MailStore::OnMarkMailRead`, so that the store marks it as read, too.
class MailAPI : public BaseAPI {
public:
    static void MarkMailRead(int mailId, RemoteSuccessCallback<> success, RemoteFailureCallback<> failure, bool retry);
};

} // namespace Pellory
