/*
 * Gives five hand trials their behaviour: loading assets, fake calls, widget callbacks, opening a
 * chest and moving a node. The components don't call each other. Each starts from its own hook,
 * such as `OnStart` or `OnUpdate`, and shows its result in the scene or in the console. The
 * registration at the end adds all five to the type registry.
 */
#include "game/boot/samples/samples.h"

#include "engine/data/instantiate.h"
#include "engine/data/type_registry.h"
#include "engine/tween/tweens.h"
#include "foundation/json/json_object_utils.h"
#include "game/common/records/reward.h"
#include "game/common/rewards/reward_reveal_factory.h"
#include "game/common/rewards/reward_service.h"
#include "game/realm/model/realm_utility.h"
#include "runtime/console.h"
#include "runtime/text.h"
#include "ui/assets/asset_manager.h"

namespace Pellory {
namespace {

// For the verb "Wow" and arguments whose texts are "a" and "b", logs "Wow(a,b) called". An empty
// list gives "Wow() called".
void LogCall(std::string_view verb, const ListRef& args) {
    std::vector<std::string> texts;
    for (const Value& argument : args)
        texts.push_back(argument.ToString());
    Console::LogError(Format("{0}({1}) called", verb, Join(texts, ",")));
}

// Uses the same distance for x and z and leaves the height at 0. `OnDiagonal(4)` is 4 tiles along
// both axes, converted by `TILE_SIZE`.
Vector3 OnDiagonal(float tiles) {
    return Vector3{tiles, 0, tiles} * RealmUtility::TILE_SIZE;
}

} // namespace

void LoadAddressableController::OnStart() {
    AssetManager::Initialize();
    const auto addCopy = [](Ref<SceneNode> prefab) {
        if (prefab)
            Instantiate(*prefab);
    };
    // Loads the prefab's variant for `AssetManager::AssetVariantName`, such as "xxhdpi".
    AssetManager::LoadAsset<SceneNode>("PrefabA", addCopy, /*hasVariant=*/true);
    AssetManager::Instantiate("PrefabWithScript", /*releaseOnDestroy=*/true, InstanceCallback<>());
}

void InputBlockerTestViewPopulator::RuntimeInitialize() {
    AddCallback("block_local", [] { FakeAPICall(url); });
    AddCallback("block_global", [] { FakeAPICall(globalBlockUrl); });
}

void NestedWidgetPopulator::StartRuntimePopulating() {
    // Blank data is skipped, so the parser isn't given a blank text and `widgetData` stays as it
    // is.
    if (!IsBlank(DesignerData()))
        JsonObjectUtils::PopulateDictionaryWithJson(Json::Parse(DesignerData()).AsDictionary(), widgetData);
    AddCallback("method_2", [](const ListRef& args) { LogCall("Wow", args); });
    AddCallback("submit_method", [](const ListRef& args) { LogCall("Submitted", args); });
    // Comes last, so that the data and both callbacks are in place by then.
    SetDirty();
}

void RewardTestController::ShowRewards() {
    const DictionaryRef style;
    // Without an address, the key is left out instead of being set to an empty text.
    if (!chestAddress.empty())
        style["chest_asset"] = chestAddress;
    RewardService::RevealRewards(rewards, RewardRevealType::CHEST_OPENING,
                                 New<SequentialRewardRevealContext>(style, &Node()),
                                 [] { Console::LogWarning("[ShowRewards] Completed showing rewards!"); });
}

void RewardTestController::Describe(Fields<RewardTestController>& fields) {
    fields.Add("showRewards", &RewardTestController::showRewards)
        .Add("rewards", &RewardTestController::rewards)
        .Add("chestAddress", &RewardTestController::chestAddress);
}

void RewardTestController::OnUpdate() {
    // Clears the flag before the call, so setting it once opens the chest once and not in every
    // frame.
    if (std::exchange(showRewards, false))
        ShowRewards();
}

void FollowTester::OnStart() {
    constexpr float secondsEachWay = 30;
    Node().SetPosition(OnDiagonal(4));
    // The node covers 12 tiles along each axis (from 4 to 16) in 30 seconds, so a round trip takes
    // 60. The tween has no end of its own, which is why `OnDestroy` kills it.
    movementTween = Tweens::Move(Node(), OnDiagonal(16), secondsEachWay).WithLoops(Tween::forever, LoopType::Yoyo);
}

const Registration samples([](TypeRegistry& types) {
    types.Add<LoadAddressableController>()
        .Add<FollowTester>()
        .Add<InputBlockerTestViewPopulator>()
        .Add<NestedWidgetPopulator>()
        .Add<RewardTestController>()
        .Method("ShowRewards", &RewardTestController::ShowRewards);
});

} // namespace Pellory
