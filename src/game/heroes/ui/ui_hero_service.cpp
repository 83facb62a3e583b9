#include "game/heroes/ui/ui_hero_service.h"

#include "game/boot/pellory_application.h"
#include "game/heroes/model/hero_api.h"
#include "game/heroes/model/hero_store.h"
#include "game/home/model/user_land_state_extension.h"

namespace Pellory {

void UIHeroService::AssignHero(int heroType, const UserLandState& land, Completion<> success,
                               RemoteFailureCallback<> failure) {
    HeroAPI::AssignHero(
        heroType, UserLandStateExtension::IsDefence(land), land.landId, [success](const Value&) { success(); },
        PelloryApplication::GetPlayerFacingFailureCallback(std::move(failure)), false);
}

void UIHeroService::UnassignHero(int heroType, Completion<void(const Ref<UserHero>&)> success,
                                 RemoteFailureCallback<> failure) {
    HeroAPI::UnassignHero(
        heroType, [=](const Value&) { success(HeroStore::Instance().userHeroes.Get(heroType)); },
        PelloryApplication::GetPlayerFacingFailureCallback(std::move(failure)), false);
}

} // namespace Pellory
