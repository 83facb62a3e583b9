#include "game/boot/startup/secrets_gate.h"

#include "app/stores/base_preference_store.h"
#include "engine/data/type_registry.h"
#include "engine/scene/scene_manager.h"
#include "foundation/localization/localization_service.h"
#include "foundation/localization/localized_string.h"
#include "game/boot/startup/notice_controller.h"
#include "net/client_information_utility.h"
#include "platform/storage/device_storage.h"
#include "runtime/fields.h"

namespace Pellory {
namespace {

constexpr const char* firstScene = "Splash";
constexpr const char* gateScene = "SecretsGate";

const LocalizedString title = "Your Home Is Safe";
const LocalizedString explanation =
    "But the game can't read your login right now. {0}\n\nIf you can solve this problem, do so, and tap “Try Again”. "
    "Or tap “Go On”, and sign in to your account.\n\nIf you start a new home instead, link the new home to an account. "
    "Otherwise you lose the new home when the game can read your old login again.";
const LocalizedString tryAgain = "Try Again";
const LocalizedString goOn = "Go On";

} // namespace

void SecretsGate::Describe(Fields<SecretsGate>& fields) {
    fields.Add("noticeController", &SecretsGate::noticeController);
}

void SecretsGate::EnterGame() {
    // The language must be chosen before a scene is loaded, because the scene's labels are translated while it loads.
    LocalizationService::ChooseLanguage({PreferencesKeyValueStorage().GetString(BasePreferenceStore::LOCALE_KEY, ""),
                                         ClientInformationUtility::GetLocale().value_or("")});
    SceneManager::LoadScene(TryOpenSecrets() ? firstScene : gateScene);
}

bool SecretsGate::TryOpenSecrets() {
    try {
        DeviceStorage::Secrets().Open();
        return true;
    } catch (const IoError& error) {
        readingError = error.what();
        return false;
    }
}

void SecretsGate::ShowReadingError() {
    noticeController->ShowNotice(title, Format(explanation, readingError), tryAgain, {this, &SecretsGate::OnTryAgain},
                                 goOn, {this, &SecretsGate::PassWithoutSecrets}, /*dismissEnabled=*/true);
}

bool SecretsGate::TryToPass() {
    const bool canPass = TryOpenSecrets();
    if (canPass)
        SceneManager::LoadScene(firstScene);
    else
        ShowReadingError();
    return canPass;
}

void SecretsGate::OnTryAgain() {
    if (!TryToPass() && !isAskingForPassword)
        StartRoutine(AskForPassword());
}

Routine SecretsGate::AskForPassword() {
    isAskingForPassword = true;
    const std::future<void> answer = DeviceStorage::Secrets().Unlock();
    // If there is nothing to ask, the future can be deferred. This counts as answered, too.
    const auto hasAnswered = [&] { return answer.wait_for(std::chrono::seconds(0)) != std::future_status::timeout; };
    co_await Until(hasAnswered);
    isAskingForPassword = false;
    // If the secrets still can't be opened, this shows the error again.
    TryToPass();
}

void SecretsGate::PassWithoutSecrets() {
    // Loads those secrets that can be read.
    DeviceStorage::Secrets().Salvage();
    SceneManager::LoadScene(firstScene);
}

const Registration secretsGate([](TypeRegistry& types) { types.Add<SecretsGate>(); });

} // namespace Pellory
