#pragma once

#include "engine/scene/component.h"

namespace Pellory {

/// Add this component to the model of a character that must always look in the same direction while it stands.
/// `CharacterAgent` then turns the model to `lookDirection`.
class InteriorCharacterFacingDirection final : public Component {
public:
    static void Describe(Fields<InteriorCharacterFacingDirection>& fields);

    Vector3 lookDirection{0, 0, -1};
};

} // namespace Pellory
