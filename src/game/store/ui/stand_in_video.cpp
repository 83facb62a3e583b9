#include "game/store/ui/stand_in_video.h"

#include "engine/scene/scene_node.h"
#include "engine/text/text.h"
#include "foundation/localization/localized_string.h"
#include "platform/device/ad_service.h"
#include "runtime/fields.h"
#include "runtime/format.h"

namespace Pellory {

void StandInVideo::Describe(Fields<StandInVideo>& fields) {
    fields.Add("screen", &StandInVideo::screen).Add("countdown", &StandInVideo::countdown);
}

void StandInVideo::OnUpdate() {
    const double secondsLeft = AdService::Current().SecondsLeft();
    screen->SetActive(secondsLeft > 0);
    if (secondsLeft > 0)
        countdown->SetText(
            Format(LocalizedString("Your reward comes in {0}"), static_cast<int>(std::ceil(secondsLeft))));
}

} // namespace Pellory
