#pragma once

#include "engine/core/Component.h"

// Physics body that detaches from its parent and follows it. If the parent is destroyed, the body moves far away before
// it is destroyed, too, so that triggers report its leaving.
class EnginePhysicsSolver final : public engine::Component
{
public:
	void HandleCreated() override;
	void HandleUpdate() override;

private:
	engine::Task SelfDestruct();

	engine::Ref<engine::SceneObject> m_LinkedTransform;
};
