#pragma once

#include "game/common/ui/awaited_list.h"
#include "game/common/ui/view_widget_populator.h"
#include "ui/utility/looper.h"
#include "ui/views/view_layer_pair.h"

namespace Pellory {

struct OtherUserInfo;
struct Site;
struct UserHeroShallow;

/// Base of the previews of a player's city: whether it is shielded, what it may yield, and its heroes one by one. Where
/// those come from is the subclass's business.
class UserCityPreviewPopulator : public ViewWidgetPopulator {
public:
    static ValueList BuildArgs(const Ref<Site>& site) { return {site}; }

    static void Describe(Fields<UserCityPreviewPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ValueList& args) override;
    void StartRuntimePopulating() override;

    virtual void UpdateWithLoots();
    virtual void PopulateHeroes() = 0;
    virtual void UpdateHeroHealth(const UserHeroShallow& hero) = 0;
    virtual void UpdatePageTitle() = 0;

    void ShowHeroes(const Ref<OtherUserInfo>& info);

    Ref<Site> targetSite;
    AwaitedList heroes{*this, widgetData};

private:
    void MoveNextHero();
    void MovePrevHero();
    void ShowCurrentHero();
    void UpdateStats(const UserHeroShallow& hero);
    void UpdateProgress(const Ref<UserHeroShallow>& hero);
    void OnPowerBreakdownClicked(const Ref<UserHeroShallow>& hero);

    ViewLayerPair heroPowerBreakdown;
    Ref<OtherUserInfo> otherUserInfo;
    std::optional<Looper<Ref<UserHeroShallow>>> shallowHeroLooper;
};

/// The preview of a city that is not the player's.
class OtherUserCityPreviewPopulator final : public UserCityPreviewPopulator {
protected:
    void PopulateHeroes() override;
    void UpdateHeroHealth(const UserHeroShallow& hero) override;
    void UpdatePageTitle() override;
};

} // namespace Pellory
