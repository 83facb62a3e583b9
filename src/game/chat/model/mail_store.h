#pragma once

#include "app/stores/base_store.h"
#include "game/chat/records/mail.h"
#include "net/base_api.h"
#include "observation/observable_dictionary.h"

namespace Pellory {

/// Every mail that has arrived since the start.
class MailStore : public BaseStore<MailStore> {
public:
    MailStore();

    void OnMarkMailRead(const Ref<Mail>& mail);

    /// By id. Each has its `data`.
    ObservableDictionary<int, Ref<Mail>> mails;
    ObservableObject<int> unreadCount;
    /// Of the newest mail that a poll brought. The next asks for what follows it, since a push may have left some out.
    int lastId = 0;

private:
    void OnMailsUpdate(const std::vector<Ref<Mail>>& received, const std::optional<RequestView>& request);
    void UpdateUnreadCount();
};

/// The one mail call. Its caller tells `MailStore::OnMarkMailRead` of a success.
class MailAPI : public BaseAPI {
public:
    static void MarkMailRead(int mailId, RemoteSuccessCallback<> success, RemoteFailureCallback<> failure, bool retry);
};

} // namespace Pellory
