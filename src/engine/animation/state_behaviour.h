#pragma once

#include "engine/scene/component.h"

namespace Engine {

class Animator;

/// A component on the node of an animator. The animator calls `OnStateEnter` when it enters the state whose name is in
/// the field `state`.
class StateBehaviour : public Component {
public:
    virtual void OnStateEnter(Animator& animator) = 0;

    static void Describe(Fields<StateBehaviour>& fields);

    std::string state;
};

} // namespace Engine
