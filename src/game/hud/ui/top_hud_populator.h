#pragma once

#include "game/common/ui/view_widget_populator.h"
#include "ui/views/view_layer_pair.h"

namespace Pellory {

enum class ResourceType : int32_t;
struct LeaderboardPacket;

/// The strip at the top of the home and the realm: the player's face and rank, the resources and the points.
class TopHudPopulator final : public ViewWidgetPopulator {
public:
    static void Describe(Fields<TopHudPopulator>& fields);

private:
    void RuntimeInitialize() override;
    void StartRuntimePopulating() override;

    ValueDictionary BuildResource(ResourceType type) const;
    void ObserveStatus();
    void ObserveFurniturePreview();

    void UpdateResource(ResourceType type);
    void UpdateAllResources();
    /// Asks for the rank that so much of the status resource and the status together have.
    void RankInfluence(int64_t influence);
    void OnUserUpdate();
    void OnPointsUpdated();
    void OnFurniturePreviewUpdated(const Value& preview);
    void PopulateLeaderboardUserInfo();
    void OnLeaderboardUserInfoSuccess(const Ref<LeaderboardPacket>& packet);
    void ShowRank(std::optional<int> rank);

    void OnAvatarClicked();
    void OnStatusClicked();

    ViewLayerPair rewardDetailPair;
    /// The player's profile.
    ViewLayerPair avatarSelectionPair;
    ViewLayerPair leaderboardViewPair;
    /// For which the rank was asked.
    std::optional<int64_t> rankedInfluence;
};

} // namespace Pellory
