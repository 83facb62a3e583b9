/*
 * Puts the core's settings, the input blocker's handle and the audio controllers into the registry
 * that the caller passes, in chains where each call returns something that takes the next type.
 */
#include "game/core/core_registration.h"

#include "engine/data/type_registry.h"
#include "game/core/api/input_blocker_handle.h"
#include "game/core/audio/audio_controller.h"
#include "game/core/audio/background_audio_controller.h"
#include "game/core/records/discord_setting.h"
#include "game/core/records/pellory_config.h"
#include "game/core/split_tests/split_test_asset_manager.h"

namespace Pellory {

void RegisterCoreTypes(TypeRegistry& registry) {
    registry.Add<PelloryConfig>().Add<SplitTestAddressableConfig>().Add<DiscordSetting>().Add<InputBlockerHandle>();
    registry.Add<AudioController>().Add<BackgroundAudioController>();
}

} // namespace Pellory
