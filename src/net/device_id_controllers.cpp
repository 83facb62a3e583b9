#include "net/device_id_controllers.h"

#include "foundation/logging/logging.h"
#include "platform/device/device.h"

namespace Nuvo {

void AppSetIdController::OnCreate() {
    Logging::Log("{0}: Asking for the app set id", Logging::GetLogPrefix(this));
    Device::Current().RetrieveAppSetId();
    Logging::Log("{0}: Asked for the app set id", Logging::GetLogPrefix(this));
}

void PlayInstallReferrerController::OnStart() {
    Device::Current().RetrieveInstallReferrer();
}

} // namespace Nuvo
