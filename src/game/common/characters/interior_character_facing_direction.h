#pragma once

#include "engine/scene/component.h"

namespace Pellory {

/// On a character's model, keeps it facing one way however it walks.
class InteriorCharacterFacingDirection final : public Component {
public:
    static void Describe(Fields<InteriorCharacterFacingDirection>& fields);

    Vector3 lookDirection{0, 0, -1};
};

} // namespace Pellory
