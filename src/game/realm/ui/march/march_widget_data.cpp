/*
 * Turns marches, avatars and timers into dictionaries for widgets. A participant's row starts with
 * the avatar, the group tag and the status text, and then the same dictionary receives the timer's
 * entries.
 */
#include "game/realm/ui/march/march_widget_data.h"

#include "game/common/timers/abstract_timer_tracker.h"
#include "game/common/ui/timers/timer_widget_populator.h"
#include "game/common/ui/widgets/avatar_widget_populator.h"
#include "game/realm/model/marches/march_extension.h"

namespace Pellory {

// Without an avatar, the id of a default `AvatarInfo` is passed on, so the caller still gets
// widget data.
DictionaryRef MarchWidgetData::Avatar(const std::optional<AvatarInfo>& avatar, const Value& tapArgument) {
    return AvatarWidgetPopulator::PopulateWidgetData(avatar.value_or(AvatarInfo()).avatarId, tapArgument);
}

void MarchWidgetData::PopulateTimer(const DictionaryRef& row, const Ref<AbstractTimerTracker>& timer) {
    row["enable_timer"] = timer != nullptr;
    row["timer"] = TimerWidgetPopulator::PopulateWidgetData(timer);
}

DictionaryRef MarchWidgetData::ParticipantRow(const Ref<March>& march) {
    const DictionaryRef row{{"realm_object_params", ListRef{march}},
                            {"avatar", Avatar(march->InitiatorAvatarInfo(), /*tapArgument=*/march)},
                            {"group_tag", march->OwnerGroupTag()},
                            {"razeze_status", MarchExtension::GetMarchShortDescription(*march)}};
    // `row` is a shared handle, so the timer's entries land in the dictionary that is returned.
    PopulateTimer(row, MarchExtension::GetActivityOrMarchTimerTracker(*march));
    return row;
}

} // namespace Pellory
