#pragma once

#include "engine/scene/component.h"

// The two components below belong in a scene that is loaded at launch, since the login waits for the ids that they
// request.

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
