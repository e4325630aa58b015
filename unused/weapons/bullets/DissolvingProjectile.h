#pragma once

#include "unused/weapons/bullets/BulletWithRenderer.h"

namespace engine
{
class Material;
}

// Sticks in what it hits, and dissolves there.
class DissolvingProjectile final : public BulletWithRenderer
{
public:
	void HandleCreated() override;
	void HandleEnabled() override;

protected:
	engine::Task StartDestroyAction() override;

private:
	engine::Task Dissolve(float inDuration);
	void SetCutoff(float inValue);

	std::shared_ptr<engine::Material> m_DissolveMaterial;
};
