#include "localserver/core/feature.h"
#include "localserver/core/world.h"

namespace LocalServer {
namespace {

constexpr size_t branchCount = 3;

/// Answers with the tables that have these names. The answer always has the language, even if there are no names,
/// because the client can't complete its update without it.
void AnswerWithTables(Call& call, const std::vector<std::string>& names) {
    const DictionaryRef tables{{"version", World::UpdateVersion(call.state)}, {"tech_tree_language", "en"}};
    for (const std::string& name : names)
        tables[name] = World::Table(name);
    call.answer["tech_tree"] = tables;
}

/// Divides the names of all tables evenly among several lists, which clients call branches.
ListRef DivideIntoBranches() {
    const std::vector<std::string>& names = World::TableNames();
    ListRef branches;
    for (size_t branch = 0; branch < branchCount; ++branch) {
        const ListRef leaves;
        for (size_t i = branch; i < names.size(); i += branchCount)
            leaves.Add(names[i]);
        branches.Add(leaves);
    }
    return branches;
}

/// Offers the tables if the client has another version of them. A client that logs in only receives the names of the
/// tables, divided into branches. It then downloads the tables of each branch by a call. A client that resumes receives
/// all tables with this answer.
void OfferTables(Call& call) {
    const bool isOutdated = call.Has("version") && call.Int("version") != World::UpdateVersion(call.state);
    const bool wantsOnlyNames = call.Has("include_tech_tree") && !call.Bool("include_tech_tree");
    AnswerWithTables(call, isOutdated && !wantsOnlyNames ? World::TableNames() : std::vector<std::string>());
    if (isOutdated && wantsOnlyNames)
        call.answer["tech_tree_branch_info"] = DivideIntoBranches();
}

void GetBranch(Call& call) {
    const auto leaves = call.Parameter("leaves").TryAs<std::vector<std::string>>();
    AnswerWithTables(call, leaves ? *leaves : std::vector{call.Text("leaves")});
}

void SendConfiguration(Call& call) {
    call.answer["config"] = World::Setting("config");
    call.answer["cluster_id"] = 1;
    call.answer["device_config"] = DictionaryRef{{"is_low_memory_device", false}, {"unload_scenes", false}};
}

const Feature feature([](Game& game) {
    game.OnLogin(SendConfiguration);
    game.OnLogin(OfferTables);
    game.AddCall("game/version/get_tech_tree_branch", GetBranch);
});

} // namespace
} // namespace LocalServer
