#pragma once

#include "engine/scene/component.h"
#include "foundation/localization/localized_string.h"

namespace Pellory {

struct NudgeNotificationDefinition {
    static void Describe(Fields<NudgeNotificationDefinition>& fields);

    LocalizedString title;
    LocalizedString body;
    int delayInHours = 0;
    /// The name of the notification's large icon, or empty.
    std::string icon;
};

struct NudgeSetDefinition {
    static void Describe(Fields<NudgeSetDefinition>& fields);

    bool enabled = true;
    std::vector<NudgeNotificationDefinition> nudges;
};

/// Schedules notifications that invite the player back some hours after they have left the game. They are scheduled
/// anew each time the player leaves.
class NudgeNotificationProducer : public Component {
public:
    static void Describe(Fields<NudgeNotificationProducer>& fields);

    /// The sets of notifications, of which only one is used: a random one among those that are enabled, or the first
    /// set if none is enabled.
    std::vector<NudgeSetDefinition> nudgeSets;

protected:
    void OnStart() override;

private:
    const NudgeSetDefinition& ChooseSet() const;
    void ScheduleNudges() const;

    std::vector<NudgeNotificationDefinition> currentNudgeDefinitions;
};

} // namespace Pellory
