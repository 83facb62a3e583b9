#include "localserver/realm/consolation.h"

#include "localserver/cast/deeds.h"
#include "localserver/chat/mail.h"
#include "localserver/core/world.h"
#include "localserver/realm/city.h"
#include "localserver/realm/shields.h"
#include "localserver/research/action_records.h"
#include "runtime/format.h"
#include "runtime/text.h"

namespace LocalServer {
namespace {

constexpr int secondsOfShield = 3600;

std::string DescribeLoss(const Player& loser, const Value& report) {
    std::vector<std::string> lostAmounts;
    for (const Value& entry : report.Get("encounter_loot").AsList()) {
        if (entry.Get("owner_id") == Value(loser.Id()))
            lostAmounts.push_back(
                Format("{0:n0} {1}", -entry.Get("amount").As<int64_t>(),
                       World::RequireRow("resource_infos", entry.Get("reward_id").As<int>()).Get("name")));
    }
    return lostAmounts.empty() ? "nothing, because our savings were safe" : Join(lostAmounts, ", ");
}

bool HasFought(const Value& report, const Player& owner, const std::string& heroType) {
    for (const auto& [id, participant] : report.Get("encounter_participants").AsDictionary()) {
        for (const auto& [number, hero] : participant.Get("encounter_heroes").AsDictionary()) {
            if (participant.Get("owner_id") == Value(owner.Id()) && hero.Get("hero_type").ToString() == heroType)
                return true;
        }
    }
    return false;
}

/// Returns advice on how to defend the home. It names the first hero who didn't take part in the fight. If all heroes
/// took part, the advice is general.
std::string AdviceFor(const Player& loser, const Value& report) {
    for (const auto& [type, hero] : loser.Rows("user_heroes")) {
        if (hero.Get("active") == Value(true) && !HasFought(report, loser, type))
            return Format("{0} didn't help to defend our home. To help, a Razeze must be at home, have a bedroom and "
                          "not be too stressed.",
                          World::RequireRow("hero", std::stoi(type)).Get("name"));
    }
    return "We all did our best, but it wasn't enough. Level up your Razezes and hire Allies to make us stronger. Or "
           "use a Do Not Disturb Sign: then nobody can attack our home for an hour. To use the sign, open “Security” "
           "in the menu.";
}

/// Returns a name for use in a mail. Clients read "<" in a mail as the start of a tag, so an invisible space after each
/// "<" prevents this.
std::string EscapeTags(const Value& name) {
    return ReplaceAll(name.AsText(), "<", "<\u200B");
}

/// Returns a link that shows the home on the map.
std::string LinkTo(const DictionaryRef& home) {
    return Format("<link=\"rl:{0},{1},-1\">X:{0} Y:{1}</link>", home.At("x"), home.At("y"));
}

} // namespace

void GiveConsolationTo(const Player& loser, const Value& report) {
    SetShield(loser, loser.Now() + secondsOfShield);
    if (IsNeighbour(loser))
        return;
    const Value& name = report.Get("attacker_name");
    const Player winner(loser.state, report.Get("attacker_id").As<int>());
    // Mabel's words after the first attack depend on this count.
    if (IsNeighbour(winner))
        CountAction(loser, "lose_to_neighbour");
    // Clients read tags only in the text of a mail, and not in its title.
    SendMail(loser, "Mabel", Format("{0} attacked our home", name),
             Format("{0} attacked our home, and took {1}.\n\n{2}\n\nFor an hour, nobody can attack our home again, as "
                    "long as we don't fight other players. If you'd like to visit {0}, they live at {3}.",
                    EscapeTags(name), DescribeLoss(loser, report), AdviceFor(loser, report), LinkTo(HomeOf(winner))));
}

} // namespace LocalServer
