#include "localserver/core/feature.h"
#include "localserver/core/world.h"

namespace LocalServer {
namespace {

constexpr const char* mailsKey = "mails";

void Poll(Call& call, const Player& player) {
    const ValueList mails = ListAt(call.answer, mailsKey);
    for (const Value& mail : ListAt(player.Saved(), mailsKey)) {
        if (mail.Get("id").As<int>() > call.Int("last_id"))
            mails.Add(mail);
    }
}

void MarkRead(Call& call, const Player& player) {
    for (const Value& mail : ListAt(player.Saved(), mailsKey)) {
        if (mail.Get("id") == Value(call.Int("mail_id")))
            return mail.Get("data").AsDictionary().Set("read", true);
    }
    throw Refusal("There is no such mail.");
}

const Feature feature([](Game& game) {
    game.OnNewPlayer([](const Player& player) {
        for (const Value& mail : World::Setting("welcome_mails").AsList()) {
            const ValueDictionary record = mail.DeepClone().AsDictionary();
            record["timestamp"] = player.Now();
            record.At("data").AsDictionary().Set("timestamp", player.Now());
            ListAt(player.Saved(), mailsKey).Add(record);
        }
    });
    game.AddCall("game/poll/mail/", Poll);
    game.AddCall("game/message/mark_mail_read/", MarkRead);
});

} // namespace
} // namespace LocalServer
