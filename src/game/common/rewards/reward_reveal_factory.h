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

/// Where a burst of rewards starts.
struct BurstRewardRevealContext : Object {
    explicit BurstRewardRevealContext(Handle<SceneNode> transform, Handle<Camera> renderingCamera = nullptr)
        : transform(std::move(transform)), renderingCamera(std::move(renderingCamera)) {}

    Handle<SceneNode> transform;
    /// Null when the node is part of the interface.
    Handle<Camera> renderingCamera;
};

/// For a reveal in several views, whose look the style chooses.
struct SequentialRewardRevealContext : BurstRewardRevealContext {
    SequentialRewardRevealContext(const ValueDictionary& style, Handle<SceneNode> transform)
        : BurstRewardRevealContext(std::move(transform)), style(style) {}

    ValueDictionary style;
};

/// One way of showing the player what they have been given.
class IRewardRevealFactory {
public:
    virtual ~IRewardRevealFactory() = default;

    /// `context` may be null.
    virtual void RevealRewards(const std::vector<Ref<Reward>>& rewards, const Ref<BurstRewardRevealContext>& context,
                               Completion<> onComplete) = 0;
};

} // namespace Pellory
