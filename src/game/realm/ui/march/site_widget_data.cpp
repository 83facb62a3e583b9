/*
 * Turns records of a site, its rewards and its building into the keyed data that widgets read. The
 * functions are static and keep nothing between calls: some write into a dictionary that the
 * caller passes in, and others return a new value. The two fetch functions answer through a
 * callback instead, because the scene may reply later.
 */
#include "game/realm/ui/march/site_widget_data.h"

#include "game/chat/ui/share_coordinate_child_populator.h"
#include "game/common/pellory_view_constants.h"
#include "game/common/records/reward_model_utility.h"
#include "game/common/rewards/reward_service.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/realm/model/realm_scene.h"
#include "game/realm/records/abstract_pve.h"
#include "game/realm/records/interior.h"
#include "game/realm/records/site.h"
#include "game/realm/scene/map/map_root.h"

namespace Pellory {

void SiteWidgetData::PopulatePlace(const DictionaryRef& data, const Site& site) {
    data["share_coordinate"] = ShareCoordinateChildPopulator::Populate(&site);
    data["destination_x"] = site.x;
    data["destination_y"] = site.y;
}

ListRef SiteWidgetData::TagList(const std::vector<std::string>& tagIds) {
    const ListRef tags;
    for (const std::string& id : tagIds) {
        // An unknown id yields a null `tag` and adds no cell, so the list can be shorter than
        // `tagIds` and positions in the two need not match. Cloning the style gives each cell its
        // own settings, so a change to one cell doesn't reach the table's row.
        if (const Ref<Tag> tag = TechTreeStore::Tables().tags[id])
            tags.Add(DictionaryRef{{"type_tag_txt", tag->tagName}, {"tag_style_settings", tag->styleSettings.Clone()}});
    }
    return tags;
}

std::optional<Reward::Detail> SiteWidgetData::RewardDetail(RewardType type, int id) {
    // The factory is only requested after the check, so a reward type without one gives an empty
    // result.
    return RewardService::HasDetailFactory(type) ? RewardService::GetRewardTypeDetailFactory(type).GetDetail(id)
                                                 : std::nullopt;
}

Value SiteWidgetData::RewardIcon(RewardType type, int id) {
    const auto detail = RewardDetail(type, id);
    return detail ? Value(detail->assetName) : Value();
}

ListRef SiteWidgetData::RewardDetailParams(RewardType type, int id) {
    return RewardModelUtility::BuildRewardDetailArgs(type, id, /*amount=*/{}, /*showOwnedCount=*/true,
                                                     &PelloryViewConstants::Instance().viewRewardDetailPopup);
}

void SiteWidgetData::PopulateCostButton(const DictionaryRef& data, SceneNode& viewNode,
                                        const CostButtonDataKeyPopulator::State& state) {
    New<CostButtonDataKeyPopulator>(data, /*path=*/"", "cost_button_data", &viewNode, /*dirtyAction=*/nullptr, state)
        ->Populate();
}

void SiteWidgetData::FetchInteriorId(RealmCoordinate tile, const Callback<void(int)>& onId) {
    // Without a scene, `onId` runs before this function returns, so callers must be ready for an
    // immediate answer.
    if (!IRealmScene::current)
        return onId(MapRoot::noBuilding);
    // The interior id depends on the building's interior type and on its zone. `GetMultiSiteId` returns it.
    IRealmScene::current->FetchInteriorTypeAndZone(tile, [onId](int interiorType, int zone) {
        // `noBuilding` is passed on unchanged, because there is no interior type to map.
        onId(interiorType == MapRoot::noBuilding ? MapRoot::noBuilding
                                                 : InteriorMappingUtils::GetMultiSiteId(interiorType, zone));
    });
}

void SiteWidgetData::FetchBuildingName(RealmCoordinate tile, const Callback<void(std::string)>& onName) {
    if (!IRealmScene::current)
        return onName("");
    IRealmScene::current->FetchBuildingName(tile, [onName](std::string name) { onName(std::move(name)); });
}

} // namespace Pellory
