/*
 * Keeps each player's letters in the player's saved data, from oldest to newest, and serves them
 * to clients. Welcome letters and those from SendMail both pass through AddMail, which stamps the
 * time and trims the list. SendMail also pushes the new letter to the player, while Poll lets a
 * client fetch the letters after the last id it knows.
 */
#include "localserver/chat/mail.h"

#include "localserver/core/feature.h"
#include "localserver/core/reward.h"
#include "localserver/core/world.h"
#include "runtime/format.h"
#include "runtime/text.h"

#include <map>

namespace LocalServer {
namespace {

constexpr const char* mailsKey = "mails";
constexpr int systemMail = 2;
/// The number of letters that a player keeps. Players can't delete letters, so the server removes the oldest ones.
constexpr int maxMails = 100;

// Changes `mail` itself before saving it, so callers pass a dictionary of their own, which must
// already contain "data".
void AddMail(const Player& player, const DictionaryRef& mail) {
    // The record of a letter has the date in two places.
    mail["timestamp"] = player.Now();
    mail.At("data").AsDictionary().Set("timestamp", player.Now());
    std::vector<Value>& mails = ListAt(player.Saved(), mailsKey).Items();
    mails.push_back(mail);
    // With 101 letters, the first one is erased and the 100 newest stay.
    if (mails.size() > maxMails)
        mails.erase(mails.begin(), mails.end() - maxMails);
}

void Poll(Call& call, const Player& player) {
    const ListRef mails = ListAt(call.answer, mailsKey);
    for (const Value& mail : ListAt(player.Saved(), mailsKey)) {
        if (mail.Get("id").As<int>() > call.Int("last_id"))
            mails.Add(mail);
    }
}

/// Marks a letter as read. Ignores a letter that the server has removed, because clients may still show it.
void MarkRead(Call& call, const Player& player) {
    const Value id = call.Int("mail_id");
    for (const Value& mail : ListAt(player.Saved(), mailsKey)) {
        if (mail.Get("id") == id)
            mail.Get("data").AsDictionary().Set("read", true);
    }
}

// Adds up rewards that have the same name, so 200 and 300 of "Wood" become "Wood ×500". The map
// sorts the descriptions by name. Rewards whose type has no `nameOf` are left out.
std::string Describe(const Player& player, const ListRef& rewards) {
    std::map<std::string, int64_t> amounts;
    for (const Value& each : rewards) {
        const Reward reward = Reward::Read(each);
        if (const auto& nameOf = player.state.game.RulesOf(reward.type).nameOf)
            amounts[nameOf(reward.id)] += reward.amount;
    }
    std::vector<std::string> descriptions;
    for (const auto& [name, amount] : amounts)
        descriptions.push_back(Format("{0} ×{1:n0}", name, amount));
    return Join(descriptions, ", ");
}

const Feature feature([](Game& game) {
    game.OnNewPlayer([](const Player& player) {
        // AddMail writes the time into the letter, so each new player gets a deep copy, and the
        // setting itself stays unchanged.
        for (const Value& mail : World::Setting("welcome_mails").AsList())
            AddMail(player, mail.DeepClone().AsDictionary());
    });
    game.AddCall("game/poll/mail/", Poll);
    game.AddCall("game/message/mark_mail_read/", MarkRead);
});

} // namespace

void SendMail(const Player& player, const std::string& sender, const std::string& subject, const std::string& message) {
    const ListRef mails = ListAt(player.Saved(), mailsKey);
    // Trimming takes letters from the front, so the last letter still has the latest id. After 7
    // comes 8, and an empty list starts at 1.
    const int lastId = mails.IsEmpty() ? 0 : mails[mails.Count() - 1].Get("id").As<int>();
    // Clients don't show who has sent a mail, so the sender signs it.
    const std::string signedMessage = Format("{0}\n\n{1}", message, sender);
    const DictionaryRef mail{{"id", lastId + 1},
                             {"type", systemMail},
                             {"data", DictionaryRef{{"sender_user_id", 0},
                                                    {"sender_username", sender},
                                                    {"subject", subject},
                                                    {"message", signedMessage},
                                                    {"read", false}}}};
    // This must come before the push, because AddMail adds the timestamps to the same dictionary
    // that is then pushed.
    AddMail(player, mail);
    player.state.Push({.userId = player.Id()}, {{mailsKey, ListRef{mail}}});
}

void SendRewardMail(const Player& player, const std::string& subject, const std::string& occasion,
                    const ListRef& rewards) {
    SendMail(player, "Mabel", subject,
             Format("{0} I've already collected these rewards for you:\n\n{1}", occasion, Describe(player, rewards)));
}

} // namespace LocalServer
