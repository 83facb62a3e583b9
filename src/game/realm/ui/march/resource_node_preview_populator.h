#pragma once

#include "game/realm/ui/march/site_preview_populator.h"

namespace Pellory {

struct Activity;
struct MarchDisplaySetting;
struct OtherUsersHeroesInfo;
struct ResourceNode;

/// A job in the city: what it pays, how much of that is left, and who is at it or on the way there.
class ResourceNodePreviewPopulator final : public SitePreviewPopulator {
public:
    static void Describe(Fields<ResourceNodePreviewPopulator>& fields);

protected:
    void AddCallbacks() override;
    void StartRuntimePopulating() override;
    void StopRuntimePopulating() override;
    void Refill() override;

private:
    void PopulateDefinition(const ResourceNode& node);
    void PopulateActionButton(const Ref<ResourceNode>& node);
    void PopulateTimer();
    void PopulateMarches();
    void PopulateTravellingMarch(const Ref<March>& march);
    void PopulateStationedMarch(const Ref<March>& march);
    void ShowOccupierHealth(int power, int health, float share);
    void AskForOccupiersHero();
    void OnOccupiersHeroes(const Ref<OtherUsersHeroesInfo>& answer);
    void OnTick();
    void UpdateResourcesLeft();
    void UpdateMarchCountdown();

    void OnItemClicked(const ValueList& args);
    void OnGatherClicked();
    void OnStopClicked(const ValueList& args);

    ViewLayerPair itemDetailViewLayerPair;
    Ref<MarchDisplaySetting> marchSettings;

    Ref<Activity> gatheringActivity;
    /// The player's, on the way or at work.
    Ref<March> incomingMarch;
    /// Another player's at work, which the player may attack.
    Ref<March> targetMarch;
    Intent intent = Intent::GATHERING;
    std::string resourceName;
    std::string gatheringHeroName;
    /// The activity whose hero has been asked about.
    std::optional<int64_t> askedActivityId;
    ObservationSet tickObservation;
};

} // namespace Pellory
