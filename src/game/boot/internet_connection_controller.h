#pragma once

#include "engine/scene/component.h"

namespace Pellory {

/// Makes `ConnectivityStore` check the internet connection, first at the start and then at regular intervals.
class InternetConnectionController : public Component {
public:
    /// In seconds.
    static constexpr float INTERNET_CONNECTIVITY_CHECK_INTERVAL = 10;

protected:
    void OnStart() override;

private:
    Routine CheckRepeatedly();
};

} // namespace Pellory
