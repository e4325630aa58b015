#pragma once

#include "engine/core/Component.h"

// Base of the policies, each of which implements one part of a match's rules: spawning, safes, scores and so on. A
// policy belongs to a component and runs its tasks there.
class GameModePolicy : public engine::Trackable
{
public:
	explicit GameModePolicy(engine::Component& outOwner) : m_Component(outOwner) {}

	// Called when its owner is being destroyed.
	virtual void Release() { m_Component = nullptr; }

protected:
	engine::Ref<engine::Component> m_Component;
};
