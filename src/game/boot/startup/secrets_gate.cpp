#include "game/boot/startup/secrets_gate.h"

#include "engine/scene/scene_manager.h"
#include "foundation/localization/localized_string.h"
#include "game/boot/startup/notice_controller.h"
#include "platform/storage/device_storage.h"
#include "runtime/fields.h"

namespace Pellory {
namespace {

constexpr const char* firstScene = "Splash";
constexpr const char* gateScene = "SecretsGate";

const LocalizedString title = "Your Home Is Safe";
const LocalizedString explanation = "But your login cannot be read right now. {0}\n\nPut that right, then try again.";
const LocalizedString tryAgain = "Try Again";

} // namespace

void SecretsGate::Describe(Fields<SecretsGate>& fields) {
    fields.Add("noticeController", &SecretsGate::noticeController);
}

void SecretsGate::EnterGame() {
    SceneManager::LoadScene(FindObstacle() ? gateScene : firstScene);
}

std::optional<std::string> SecretsGate::FindObstacle() {
    try {
        DeviceStorage::Secrets().Open();
        return std::nullopt;
    } catch (const IoError& error) {
        return error.what();
    }
}

void SecretsGate::TryToPass() {
    if (const std::optional<std::string> obstacle = FindObstacle())
        noticeController->ShowNotice(title, Format(explanation, *obstacle), tryAgain, {this, &SecretsGate::TryToPass},
                                     "", {}, false);
    else
        SceneManager::LoadScene(firstScene);
}

} // namespace Pellory
