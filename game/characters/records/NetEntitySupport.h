#pragma once

#include "engine/core/Component.h"

class BrainHolder;

// On a network entity: refers to its body on this peer.
class NetEntitySupport final : public engine::Component
{
public:
	void Initialize(engine::Ref<engine::SceneObject> inRoot, engine::Ref<BrainHolder> inBrain);

	engine::SceneObject* RootTransform() const { return m_RootTransform.Get(); }
	BrainHolder* Brain() const { return m_Brain.Get(); }

	// --- Not called yet ---
	void SetRootTransform(engine::Ref<engine::SceneObject> inRoot) { m_RootTransform = std::move(inRoot); }
	void SetBrain(engine::Ref<BrainHolder> inBrain) { m_Brain = std::move(inBrain); }

private:
	engine::Ref<engine::SceneObject> m_RootTransform;
	engine::Ref<BrainHolder> m_Brain;
};
