#include "engine/data/type_registry.h"
#include "engine/scene/component.h"
#include "engine/scene/scene_node.h"
#include "engine/text/text.h"
#include "foundation/localization/localized_string.h"
#include "platform/device/ad_service.h"
#include "runtime/fields.h"
#include "runtime/fields_fwd.h"
#include "runtime/format.h"

namespace Pellory {
namespace {

/// Shows a screen with a countdown while a rewarded video is running, because `AdService` is a stand-in that doesn't
/// show anything itself.
class StandInVideo final : public Component {
public:
    static void Describe(Fields<StandInVideo>& fields);

private:
    void OnUpdate() override;

    Handle<SceneNode> screen;
    Handle<Text> countdown;
};

} // namespace

void StandInVideo::Describe(Fields<StandInVideo>& fields) {
    fields.Add("screen", &StandInVideo::screen).Add("countdown", &StandInVideo::countdown);
}

void StandInVideo::OnUpdate() {
    const double secondsLeft = AdService::Current().SecondsLeft();
    screen->SetActive(secondsLeft > 0);
    if (secondsLeft > 0)
        countdown->SetText(
            Format(LocalizedString("Seconds until your reward: {0}"), static_cast<int>(std::ceil(secondsLeft))));
}

const Registration standInVideo([](TypeRegistry& types) { types.Add<StandInVideo>(); });

} // namespace Pellory
