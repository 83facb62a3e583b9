#include "localserver/common/prerequisites.h"
#include "localserver/common/rewards.h"
#include "localserver/common/written.h"
#include "localserver/core/feature.h"
#include "localserver/core/world.h"
#include "localserver/groups/crews.h"
#include "runtime/text.h"

namespace LocalServer {
namespace {

constexpr int maxTagLength = 3;
constexpr int maxNameLength = 20;
constexpr int maxLanguageLength = 20;
constexpr int maxDescriptionLength = 400;
constexpr int memberLimit = 20;
/// The ids up to this one are reserved for the crews of `data/server/crews.json`.
constexpr int lastIdOfSampleCrews = 100;

void RequireUnused(State& state, const char* path, const std::string& text) {
    if (!state.IdsWhere("crews", path, text).empty())
        throw Refusal("Another Crew already has this name or tag. Please choose another one.");
}

void FoundCrew(Call& call, const Player& player) {
    const std::string name = Trim(WrittenText(call, "name", maxNameLength));
    // Two names must not differ only in invisible characters.
    const std::string visibleName = NameWithoutInvisibleCharacters(call, "name", maxNameLength);
    const std::string tag = ToUpper(NameWithoutInvisibleCharacters(call, "tag", maxTagLength));
    RequireUnfolded(player, "GROUP");
    RequireNoCrew(player);
    // Refuses the name or the tag if another crew has it. Crews from older saves and from `data/server/crews.json` have
    // no "visible_name", so this also checks their "name".
    RequireUnused(call.state, "group.name", visibleName);
    RequireUnused(call.state, "visible_name", visibleName);
    RequireUnused(call.state, "group.tag", tag);
    if (!call.Bool("use_points"))
        throw Refusal("You can only pay for a new Crew with Gems.");
    const Value& price = World::Setting("config").Get("pricing").Get("create_group_point");
    Charge(player, {RewardType::Points, /*id=*/0, price.As<int64_t>()});

    const int id = lastIdOfSampleCrews + call.state.NextNumber("crews");
    call.state.Document("crews", id)["group"] =
        DictionaryRef{{"id", id},
                      {"owner_id", player.Id()},
                      {"name", name},
                      {"tag", tag},
                      {"group_avatar_id", player["user"].Get("avatar_id")},
                      {"language", call.Text("language", maxLanguageLength)},
                      {"description", OptionalText(call, "description", maxDescriptionLength)},
                      {"member_limit", memberLimit},
                      {"allow_join", call.Bool("allow_join")},
                      {"auto_accept_join", call.Bool("auto_accept_join")}};
    call.state.Document("crews", id)["visible_name"] = visibleName;
    JoinCrewAs(player, id, CrewRole::Leader);
}

/// Admits all applicants for whom the crew has room. Called when the crew doesn't review applications.
void AdmitApplicants(State& state, int crewId) {
    for (const Player& applicant : ApplicantsOf(state, crewId)) {
        if (HasFreePlace(state, crewId))
            Admit(applicant, crewId);
    }
}

void EditCrew(Call& call, const Player& player) {
    const DictionaryRef card = CrewCard(call.state, RequireOwnCrew(call, player));
    if (call.Has("avatar_id"))
        throw Refusal("A Crew's picture can't be changed.");
    // An empty description is allowed, but `Has` returns false for an empty text.
    if (call.request.parameters.Contains("description")) {
        RequireOwnCrew(call, player, CrewPower::EditProfile);
        card["description"] = OptionalText(call, "description", maxDescriptionLength);
    }
    if (call.Has("language")) {
        RequireOwnCrew(call, player, CrewPower::EditProfile);
        card["language"] = call.Text("language", maxLanguageLength);
    }
    for (const char* key : {"allow_join", "auto_accept_join"}) {
        if (call.Has(key)) {
            RequireOwnCrew(call, player, CrewPower::Admit);
            card[key] = call.Bool(key);
        }
    }
    if (card["auto_accept_join"] == Value(true))
        AdmitApplicants(call.state, card.At("id").As<int>());
}

const Feature feature([](Game& game) {
    game.AddCall("game/group/create_group/", FoundCrew);
    game.AddCall("game/group/edit_group/", EditCrew);
    game.AddCall("game/group/delete_group/", [](Call& call, const Player& player) {
        Disband(call.state, RequireOwnCrew(call, player, CrewPower::Disband));
    });
});

} // namespace
} // namespace LocalServer
