#include "localserver/realm/battle_reports.h"

#include "localserver/cast/deeds.h"
#include "localserver/chat/notices.h"
#include "localserver/core/feature.h"
#include "localserver/realm/visits.h"
#include "runtime/format.h"

#include <algorithm>

namespace LocalServer {
namespace {

constexpr const char* reportsKind = "encounter_reports";
constexpr const char* removalEvent = "encounter_forgotten";
constexpr int adversarialConflict = 0;
/// How long a report is kept if only neighbours took part in the fight. Clients that show the fight ask for its report.
constexpr int secondsRemembered = 3600;

void AddMainParty(const DictionaryRef& report, const std::string& role, const Encounter& encounter, Side side) {
    // The first party of a side is its main one.
    const auto party = std::ranges::find(encounter.parties, side, &Party::side);
    report[role + "_type"] = party->ownerType;
    report[role + "_id"] = party->ownerId;
    for (const char* key : {"name", "group_id", "group_name", "avatar_id", "avatar_type"})
        report[Format("{0}_{1}", role, key)] = party->detailsForReport.Get(Format("owner_{0}", key));
    // For a rival, clients read the id of its definition from this member.
    if (party->ownerType == OwnerType::World)
        report[role + "_group_id"] = party->detailsForReport.Get("owner_type_id");
}

/// Returns the side on which the player fought. Null if the player didn't take part.
Value SideOf(const Value& report, int userId) {
    for (const auto& [id, participant] : report.Get("encounter_participants").AsDictionary()) {
        if (participant.Get("owner_type") == Value(OwnerType::Player) && participant.Get("owner_id") == Value(userId))
            return participant.Get("side");
    }
    return {};
}

/// Returns the text that tells this player how the fight ended, such as "Drama with Hazel: you won!".
std::string ResultFor(const Player& player, const Value& report) {
    const Value result = report.Get("result");
    const bool isCollaboration = report.Get("conflict_type") != Value(adversarialConflict);
    const bool isAttacker = SideOf(report, player.Id()) == Value(Side::Attacking);
    const bool hasWon = report.Get("attacker_victory") == Value(isAttacker);
    // An exhausted rival was fought, and has no health left.
    const bool hasTakenPlace = result == Value(Outcome::Fought) || result == Value(Outcome::RivalIsExhausted);
    const char* ending = " did not go through!";
    if (hasTakenPlace) {
        if (isCollaboration)
            ending = hasWon ? " was a success!" : " was a fail!";
        else
            ending = hasWon ? ": you won!" : ": you lost.";
    }
    const std::string opponent = report.Get(isAttacker ? "defender_name" : "attacker_name").ToString();
    return Format("{0} with {1}{2}", isCollaboration ? "Collaboration" : "Drama", opponent, ending);
}

/// Returns a copy of the report that also says whether the player has viewed it.
Value RecordForReader(const DictionaryRef& document, int userId) {
    const DictionaryRef report = document.At("report").AsDictionary().Clone();
    report["viewed"] = document.Get("readers").Get(ToText(userId)).AsOr(false);
    return report;
}

void GetReports(Call& call) {
    const ListRef reports;
    for (const int64_t id : call.Longs("encounter_ids")) {
        const auto document = call.state.Find(reportsKind, id);
        if (document && static_cast<int>(reports.Count()) < call.Int("limit"))
            reports.Add(RecordForReader(*document, call.UserId()));
    }
    call.answer["encounter_reports"] = reports;
}

void GetReport(Call& call) {
    const ListRef reports;
    if (const auto document = call.state.Find(reportsKind, call.Long("instance_id")))
        reports.Add(RecordForReader(*document, call.UserId()));
    call.answer["encounter_reports"] = reports;
}

void MarkAsViewed(Call& call, const Player& player) {
    const ListRef reports;
    for (const int64_t id : call.Longs("encounter_ids")) {
        const auto document = call.state.Find(reportsKind, id);
        // Skips a report that the server has already removed. The client may still show it.
        if (!document)
            continue;
        if (SideOf(document->At("report"), player.Id()).IsNull())
            throw Refusal("You can't read this report, because it's about other players.");
        DictionaryAt(*document, "readers")[ToText(player.Id())] = true;
        reports.Add(RecordForReader(*document, player.Id()));
    }
    call.answer["encounter_reports"] = reports;
}

const Feature feature([](Game& game) {
    game.AddCall("game/encounter/get_encounter_reports", GetReports);
    game.AddCall("game/encounter/mark_user_encounters_as_viewed", MarkAsViewed);
    game.AddCall("game/nonessential/get_combat", GetReport);
    game.AddEvent(removalEvent, [](State& state, const DictionaryRef& arguments) {
        state.Remove(reportsKind, arguments.At("id").As<int64_t>());
    });
});

} // namespace

DictionaryRef ReportOn(const Encounter& encounter, const DictionaryRef& site, Outcome outcome) {
    const bool isOnRival = site.At("object_type") == Value(SiteType::Rival);
    const DictionaryRef report{
        {"conflict_type", isOnRival ? DefinitionOf(site).Get("conflict_type") : adversarialConflict},
        {"site_type", site.At("object_type")},
        {"site_id", site.At("object_id")},
        {"x", site.At("x")},
        {"y", site.At("y")},
        {"z", site.At("z")},
        {"result", outcome},
        {"completed", true},
        {"encounter_loot", ListRef()},
        {"is_rally", false}}; // False unless the caller changes it.
    AddMainParty(report, "attacker", encounter, Side::Attacking);
    AddMainParty(report, "defender", encounter, Side::Defending);
    encounter.WriteTo(report);
    return report;
}

DictionaryRef KeepReport(State& state, int64_t id, const DictionaryRef& report) {
    report["instance_id"] = id;
    const DictionaryRef document = state.Document(reportsKind, id);
    document["report"] = report;
    // If only neighbours took part, the report is removed after a while. `ForgetReportIfUnused` removes the other
    // reports.
    if (std::ranges::all_of(PlayersIn(state, report), IsNeighbour))
        state.Schedule(state.Now() + secondsRemembered, removalEvent, {{"id", id}});
    return document;
}

DictionaryRef DocumentOfReport(State& state, int64_t id) {
    return state.Document(reportsKind, id);
}

void ForgetReportIfUnused(State& state, int64_t id) {
    const auto document = state.Find(reportsKind, id);
    const auto hasNotice = [&](const Player& player) { return !IsNeighbour(player) && IsNotifiedOf(player, id); };
    if (document && std::ranges::none_of(PlayersIn(state, document->At("report")), hasNotice))
        state.Remove(reportsKind, id);
}

std::vector<Player> PlayersIn(State& state, const Value& report, std::optional<Side> side) {
    std::vector<Player> players;
    for (const auto& [id, participant] : report.Get("encounter_participants").AsDictionary()) {
        if (participant.Get("owner_type") == Value(OwnerType::Player) &&
            (!side || participant.Get("side") == Value(*side)))
            players.emplace_back(state, participant.Get("owner_id").As<int>());
    }
    return players;
}

void AnnounceReport(const Player& player, const Value& report) {
    Notify(player, NoticeType::Combat,
           {{reportIdKey, report.Get("instance_id")}, {"battle_result", ResultFor(player, report)}});
}

} // namespace LocalServer
