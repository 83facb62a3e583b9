#pragma once

#include "engine/scene/component.h"
#include "foundation/localization/localized_string.h"

namespace Pellory {

struct NudgeNotificationDefinition {
    static void Describe(Fields<NudgeNotificationDefinition>& fields);

    LocalizedString title;
    LocalizedString body;
    int delayInHours = 0;
    /// The name of a large icon, or empty.
    std::string icon;
};

struct NudgeSetDefinition {
    static void Describe(Fields<NudgeSetDefinition>& fields);

    bool enabled = true;
    std::vector<NudgeNotificationDefinition> nudges;
};

/// Invites the player back some hours after they leave. Each departure puts the nudges off again.
class NudgeNotificationProducer : public Component {
public:
    static void Describe(Fields<NudgeNotificationProducer>& fields);

    /// One of the enabled sets is drawn at the start; when none is enabled, the first serves.
    std::vector<NudgeSetDefinition> nudgeSets;

protected:
    void OnStart() override;

private:
    const NudgeSetDefinition& ChooseSet() const;
    void ScheduleNudges() const;

    std::vector<NudgeNotificationDefinition> currentNudgeDefinitions;
};

} // namespace Pellory
