/*
 * Exercises split tests in the running game: when a user's variation counts, and how the labels of
 * a variation redirect assets. The first test sends server messages and watches a prerequisite
 * rule as the server time crosses the window. The second writes assets and a mapping to a
 * temporary folder, loads the mappings for the user's variations and then loads an asset through
 * one of them.
 */
#include "engine/assets/catalogue.h"
#include "engine/assets/text_asset.h"
#include "game/core/split_tests/experiment_store.h"
#include "game/core/split_tests/split_test_asset_manager.h"
#include "observation/prerequisites/prerequisite_service.h"
#include "observation/prerequisites/prerequisite_set.h"
#include "runtime/files.h"
#include "tests/game/harness/game_fixture.h"
#include "ui/assets/asset_manager.h"

namespace Pellory {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

using SplitTests = GameTest;

TEST_F(SplitTests, AVariationHoldsOnlyInsideItsWindow) {
    const auto rule = FromJson<Ref<PrerequisiteSet>>(R"({"user_split_tests": {"eq": ["hats", 2]}})");
    Spy spy;
    PrerequisiteService::ObserveWithPrerequisiteSet(*rule, spy.Observer());
    Receive(R"({"server_time": 100})");
    // At server time 100 the test "over" has already ended at 99, while "hats" only begins at 200.
    // That is why "hats" alone is left once "gone" has been removed by a null.
    Receive(R"({"user_split_tests": {"hats": {"variation": 2, "test_start_date": 200, "test_end_date": 300},
                                     "over": {"variation": 1, "test_end_date": 99}, "gone": {}}})");
    EXPECT_EQ(spy.TakeCount(), 1);
    Receive(R"({"user_split_tests": {"gone": null}})");
    EXPECT_THAT(ExperimentStore::Instance().userSplitTests.Keys(), ElementsAre("hats"));

    // Time must not move on between the receipt of a server time and the checks, since the cases
    // lie one second from the edges.
    const ManualClock standingStill;
    // Both ends belong to the window: 200 and 300 are inside, 199 and 301 are outside.
    for (const auto& [now, isInside] : {std::pair{199, false}, {200, true}, {300, true}, {301, false}}) {
        Receive({{"server_time", now}});
        EXPECT_EQ(rule->AreMet(), isInside) << now;
        EXPECT_EQ(ExperimentStoreUtils::InAnySplitTestTreatmentGroup(), isInside) << now;
    }
}

TEST_F(SplitTests, AVariationsMappingsAreLoadedAndMissingOnesWarnedOf) {
    const TempFolder data;
    WriteFileAtomically(data.Path() / "texts/tall_hat.txt", "tall");
    WriteFileAtomically(data.Path() / "settings/tall_hats.xml", R"(<AddressableMapping labels="tall_hats"
        entries='[{"from": "SplitHat", "to": "TallHat"}]'/>)");
    Catalogue::AddFolder(data.Path());
    const Ref<SplitTestAddressableConfig> config = New<SplitTestAddressableConfig>();
    // The variation is an index from zero, so variation 1 takes the second entry. "a" has one
    // entry and thus none for it, "c" names a label that no mapping has, and "d" names the one
    // written above. The user is not in "control".
    config->splitTestEntries = {
        {"control", {}}, {"a", {{""}}}, {"b", {{""}, {""}}}, {"c", {{""}, {"nowhere"}}}, {"d", {{""}, {"tall_hats"}}}};
    Receive(R"({"user_split_tests": {"a": {"variation": 1}, "b": {"variation": 1}, "c": {"variation": 1},
                                     "d": {"variation": 1}}})");

    Await(RunningRoutine::Start(config, SplitTestAssetManager::LoadEffectiveAddressableMappings(config)));
    // The exact list also shows that "d" loads without a warning.
    EXPECT_THAT(log.TakeWarnings(), ElementsAre(HasSubstr("for'a' variation '1': no addressable config entry"),
                                                HasSubstr("'b' variation '1': label is null/empty"),
                                                HasSubstr("none found with label 'nowhere'")));
    // No asset is called SplitHat. The name leads to the text only by way of the mapping to
    // TallHat.
    const Ref<AssetOperation> hat = AssetManager::LoadAsset<TextAsset>("SplitHat");
    Await(hat);
    EXPECT_EQ(hat->ResultAs<TextAsset>()->Content(), "tall");
}

} // namespace
} // namespace Pellory
