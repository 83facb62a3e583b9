#pragma once

#include "engine/scene/component.h"

namespace Engine {

class Animator;

/// Sits beside an animator, and hears when one of its states is entered.
class StateBehaviour : public Component {
public:
    virtual void OnStateEnter(Animator& animator) = 0;

    static void Describe(Fields<StateBehaviour>& fields);

    std::string state;
};

} // namespace Engine
