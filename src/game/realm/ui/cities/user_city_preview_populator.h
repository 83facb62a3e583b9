#pragma once

#include "game/common/ui/awaited_list.h"
#include "game/common/ui/view_widget_populator.h"
#include "ui/utility/looper.h"
#include "ui/views/view_layer_pair.h"

namespace Pellory {

struct OtherUserInfo;
struct Site;
struct UserHeroShallow;

/// Base of the views that describe a player's home before somebody visits it. They show whether the home has a shield,
/// the possible loot, and the heroes one by one. Subclasses provide the heroes.
class UserCityPreviewPopulator : public ViewWidgetPopulator {
public:
    static ListRef BuildArgs(const Ref<Site>& site) { return {site}; }

    static void Describe(Fields<UserCityPreviewPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ListRef& args) override;
    void StartRuntimePopulating() override;

    virtual void UpdateWithLoots();
    virtual void PopulateHeroes() = 0;
    virtual void UpdateHeroHealth(const UserHeroShallow& hero) = 0;
    virtual void UpdatePageTitle() = 0;

    void ShowHeroes(const Ref<OtherUserInfo>& info);

    Ref<Site> targetSite;
    AwaitedList heroesCallStatus{*this, widgetData};

private:
    void MoveNextHero();
    void MovePrevHero();
    void ShowCurrentHero();
    void UpdateStats(const UserHeroShallow& hero);
    void UpdateHeroCard(const Ref<UserHeroShallow>& hero);
    void OnPowerBreakdownClicked(const Ref<UserHeroShallow>& hero);

    ViewLayerPair heroPowerBreakdown;
    Ref<OtherUserInfo> otherUserInfo;
    std::optional<Looper<Ref<UserHeroShallow>>> browsableHeroes;
};

/// Describes another player's home. Opens from the menu of the home in the city.
class OtherUserCityPreviewPopulator final : public UserCityPreviewPopulator {
protected:
    void PopulateHeroes() override;
    void UpdateHeroHealth(const UserHeroShallow& hero) override;
    void UpdatePageTitle() override;
};

} // namespace Pellory
