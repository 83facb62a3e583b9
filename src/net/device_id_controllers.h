#pragma once

#include "engine/scene/component.h"

// Both belong in a scene that is loaded at launch; the login waits for what they fetch.

namespace Nuvo {

class AppSetIdController : public Component {
protected:
    void OnCreate() override;
};

class PlayInstallReferrerController : public Component {
protected:
    void OnStart() override;
};

} // namespace Nuvo
