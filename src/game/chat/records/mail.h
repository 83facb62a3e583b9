#pragma once

#include "runtime/fields_fwd.h"
#include "runtime/ref.h"

#include <optional>

namespace Pellory {

enum class MailType { GENERIC_MAIL = 1, SYSTEM_MAIL };

struct MailData : Object {
    int senderUserId = 0;
    std::string senderUsername;
    std::string subject;
    /// The text, which may contain markup tags.
    std::string message;
    bool read = false;
    bool replied = false;
    int64_t timestamp = 0;
    Ref<MailData> parentMessage;

    /// The message without surrounding white space and without its markup tags.
    const std::string& MessagePreview() const;

    static void Describe(Fields<MailData>& fields);

private:
    mutable std::optional<std::string> messagePreview;
};

/// A mail to the player. In the code of the screens, mails are called announcements.
struct Mail : Object {
    int id = 0;
    MailType type = MailType::GENERIC_MAIL;
    Ref<MailData> data;
    int64_t timestamp = 0;

    static void Describe(Fields<Mail>& fields);
};

} // namespace Pellory
