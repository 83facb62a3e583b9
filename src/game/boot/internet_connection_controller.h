#pragma once

#include "engine/scene/component.h"

namespace Pellory {

/// Has `ConnectivityStore` check the connection, at its start and at intervals from then on.
class InternetConnectionController : public Component {
public:
    /// Seconds.
    static constexpr float INTERNET_CONNECTIVITY_CHECK_INTERVAL = 10;

protected:
    void OnStart() override;

private:
    Routine CheckRepeatedly();
};

} // namespace Pellory
