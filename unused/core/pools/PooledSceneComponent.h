#pragma once

#include "game/core/pools/PooledComponent.h"

namespace engine
{
class Collider;
} // namespace engine

// Pooled object whose components are enabled and disabled one by one, as its template lists them.
class PooledSceneComponent : public PooledComponent
{
public:
	void Activate() override;
	void Deactivate(bool inReturnToPool) override;

	static void Describe(engine::TypeDescription& outType);

protected:
	virtual void EnableObjects();
	virtual void DisableObjects();

	void SwitchRenderer(bool inIsOn);
	void SwitchLight(bool inIsOn);
	// Enables everything but the renderer.
	void EnableOthers();

	bool m_HandleWholeSceneObject = true;
	bool m_HandleRenderer = false;
	bool m_HandleRigidbody = false;
	bool m_HandleLight = false;
	std::vector<engine::Ref<engine::Component>> m_HandleComponents;
	std::vector<engine::Ref<engine::Collider>> m_HandleCollisions;
};

// Becomes visible some time after its other components were enabled.
class PooledSceneComponentDelayed : public PooledSceneComponent
{
public:
	static void Describe(engine::TypeDescription& outType);

protected:
	void EnableObjects() override;
	void DisableObjects() override;
	// Runs once the object is visible. Compare `inTaskID` to find out whether a new activation has begun.
	virtual engine::Task OnVisualEnabled(int inTaskID) = 0;

	float m_EnableVisualAfter = 0.0f;
	int m_EnableObjectsTaskID = 0;

private:
	engine::Task EnableDelayed(float inDelay, int inTaskID);
	void EnableVisual(int inTaskID);
};
