#pragma once

#include "game/core/pools/PooledComponent.h"

// An object that is shown for a while: a decal, an arrow.
class PooledSceneObject : public PooledComponent
{
public:
	float m_ReturnToPoolAfter = 3.0f; // seconds; 0 or less: only when somebody returns it

	void Activate() override;
	void Deactivate(bool inReturnToPool) override;

	static void Describe(engine::TypeDescription& outType);
};

class PooledSceneObject_Wrapper final : public PooledSceneObject
{
};
