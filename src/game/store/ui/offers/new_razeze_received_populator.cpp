#include "engine/data/type_registry.h"
#include "game/common/records/reward.h"
#include "game/common/ui/view_widget_populator.h"
#include "game/heroes/model/user_hero_extension.h"
#include "game/heroes/records/hero.h"
#include "game/heroes/records/hero_tier.h"
#include "game/heroes/records/user_hero.h"
#include "game/home/ui/ui_home_service.h"
#include "ui/views/view_manager.h"

namespace Pellory {
namespace {

/// Presents a hero whom the player has just received. The view's argument is a list of rewards, of which the first is
/// the hero.
class NewRazezeReceivedPopulator final : public ViewWidgetPopulator {
private:
    void RuntimeInitialize() override;
    void DesignerInitialize() override;
    void RuntimeSetup(const ListRef& args) override;
    void StartRuntimePopulating() override;

    std::vector<Ref<Reward>> rewards;
};

void GoToRazezes() {
    ViewManager::Instance().DismissAllViewsAboveLayer("default");
    UIHomeService::GoToRazezeLayer();
}

} // namespace

void NewRazezeReceivedPopulator::RuntimeInitialize() {
    AddCallback("view_home_btn", &GoToRazezes);
}

void NewRazezeReceivedPopulator::DesignerInitialize() {
    ViewWidgetPopulator::DesignerInitialize();
    AddCallback("view_home_btn", [] {});
}

void NewRazezeReceivedPopulator::RuntimeSetup(const ListRef& args) {
    ReadArguments(args, rewards);
}

void NewRazezeReceivedPopulator::StartRuntimePopulating() {
    SetDirty();
    if (rewards.empty())
        return;
    // This record only serves to find the hero's name and pictures at the first tier.
    const Ref<UserHero> hero = UserHeroExtension::CreatePreviewUserHero(rewards.front()->rewardId);
    const Ref<Hero> record = UserHeroExtension::GetHero(*hero);
    const Ref<HeroTier> tier = UserHeroExtension::GetHeroTier(*hero);
    if (!record || !tier)
        return;
    widgetData["razeze"] = tier->displayedAsset;
    widgetData["name"] = tier->name;
    record->style.CopyTo(widgetData);
}

const Registration newRazezeReceivedPopulator([](TypeRegistry& types) { types.Add<NewRazezeReceivedPopulator>(); });

} // namespace Pellory
