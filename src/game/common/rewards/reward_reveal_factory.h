#pragma once

#include "runtime/callback.h"
#include "runtime/value.h"

#include <vector>

namespace Engine {
class Camera;
class SceneNode;
} // namespace Engine

namespace Pellory {

struct Reward;

/// The place from which a burst of rewards starts.
struct BurstRewardRevealContext : Object {
    explicit BurstRewardRevealContext(Handle<SceneNode> transform, Handle<Camera> renderingCamera = nullptr)
        : transform(std::move(transform)), renderingCamera(std::move(renderingCamera)) {}

    Handle<SceneNode> transform;
    /// The camera that shows the node. Null if the node is part of the interface.
    Handle<Camera> renderingCamera;
};

/// The context of a reveal that shows several views one after another. `style` determines how they look.
struct SequentialRewardRevealContext : BurstRewardRevealContext {
    SequentialRewardRevealContext(const DictionaryRef& style, Handle<SceneNode> transform)
        : BurstRewardRevealContext(std::move(transform)), style(style) {}

    DictionaryRef style;
};

/// Shows new rewards to the player in one particular way, such as a burst of icons.
class IRewardRevealFactory {
public:
    virtual ~IRewardRevealFactory() = default;

    /// Shows the rewards, and then runs `onComplete`. `context` may be null.
    virtual void RevealRewards(const std::vector<Ref<Reward>>& rewards, const Ref<BurstRewardRevealContext>& context,
                               Completion<> onComplete) = 0;
};

} // namespace Pellory
