#pragma once

#include "game/core/pools/PooledComponent.h"

// Pooled object that is shown for a while, such as a decal or an arrow.
class PooledSceneObject : public PooledComponent
{
public:
	float m_ReturnToPoolAfter = 3.0f; // seconds; 0 or less: until it is deactivated

	void Activate() override;
	void Deactivate(bool inReturnToPool) override;

	static void Describe(engine::TypeDescription& outType);
};

class PooledSceneObject_Wrapper final : public PooledSceneObject
{
};
