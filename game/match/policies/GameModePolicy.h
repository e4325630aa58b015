#pragma once

#include "engine/core/Component.h"

// One matter of a match: who appears where, which safes take part, who scores ... It belongs to a component and runs
// its tasks there.
class GameModePolicy : public engine::Trackable
{
public:
	explicit GameModePolicy(engine::Component& outOwner) : m_Component(outOwner) {}

	// Its owner is going away.
	virtual void Release() { m_Component = nullptr; }

protected:
	engine::Ref<engine::Component> m_Component;
};
