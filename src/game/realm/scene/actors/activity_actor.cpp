#include "game/realm/scene/actors/activity_actor.h"

#include "engine/camera/camera.h"
#include "engine/data/type_registry.h"
#include "game/realm/model/realm_store.h"
#include "game/realm/model/realm_utility.h"
#include "runtime/fields.h"

namespace Pellory {

void ActivityActor::Setup(const Ref<Activity>& newActivity) {
    RealmStore::Instance().activities.ObserveKey(newActivity->Key(), {this, &ActivityActor::OnActivityUpdate});
    UpdateModel(newActivity);
}

void ActivityActor::UpdateModel(const Ref<Activity>& newActivity) {
    activity = newActivity;
    Node().SetLocalPosition(RealmUtility::RealmCoordinateToRealmPosition({activity->x, activity->y}));
    const bool isFight = activity->GetActivityType() == ActivityType::COMBAT;
    // The fight of a rally exists from the start of the rally, but it has no start time until it begins.
    const bool hasBegun = activity->startTime.has_value();
    if (fightNode)
        fightNode->SetActive(isFight && hasBegun);
    if (workNode)
        workNode->SetActive(!isFight && hasBegun);
}

void ActivityActor::OnActivityUpdate(const Ref<Activity>&, const Ref<Activity>& newValue) {
    if (newValue)
        UpdateModel(newValue);
}

void ActivityActor::OnWillGainCameraFocus(const Handle<Camera>&, const Callback<>& releaseAction) {
    // The camera only moves here, and needn't stay.
    releaseAction();
}

void ActivityActor::Describe(Fields<ActivityActor>& fields) {
    fields.Add("fight", &ActivityActor::fightNode).Add("work", &ActivityActor::workNode);
}

const Registration activityActor([](TypeRegistry& types) {
    types.Add<ActivityActor>().Method("OnWillGainCameraFocus", &ActivityActor::OnWillGainCameraFocus);
});

} // namespace Pellory
