#pragma once

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/maths/Shapes.h"
#include "game/core/scene/Physics.h"

#include <vector>

namespace engine
{
class OcclusionPortal;
}

class Sector;

// Whether the viewer is inside a sector or a portal. Leaving is delayed by a frame, so that the viewer is never outside
// both of two adjacent volumes.
enum class SectorState
{
	Closed = 0,
	Closing = 1,
	Opened = 2
};

// Interface of single portals and of portal groups.
class PortalBase : public engine::Component
{
public:
	virtual void Open() = 0;
	virtual void Close() = 0;
	virtual bool InOpened() const = 0;
	// For sectors that want the portal closed while the viewer is in none of them.
	virtual void GroupOpen() = 0;
	virtual void GroupClose() = 0;
};

// Visibility portal: an opening through which one sector of a level sees another (portal culling). Openings are
// counted, so every Open needs a Close. Its volume is the object's box.
class Portal : public PortalBase
{
public:
	engine::Event<engine::Collider&> OnTriggerEnteredEvent;
	engine::Event<engine::Collider&> OnTriggerLeavedEvent;

	void Open() override;
	void Close() override;
	bool InOpened() const override { return m_IsOpened > 0; }
	void GroupOpen() override;
	void GroupClose() override;

	const std::vector<engine::Ref<Sector>>& NeighborSectors() const { return m_NeighborSectors; }
	void ClearAllConnections() { m_NeighborSectors.clear(); }

	void HandleCreated() override;
	void HandleTriggerEntered(engine::Collider& inCollider) override;
	void HandleTriggerLeft(engine::Collider& inCollider) override;
	void HandleDestroyed() override;

	static void Describe(engine::TypeDescription& outType);

private:
	void UpdateOcclusionPortal();
	engine::Task ClosePortalDelayed(int inTaskID);

	bool m_OpenNeighborSectorsWhenInside = false;
	int m_LayerMask = Physics::Bit(Physics::PlayerTriggerCollider);
	std::vector<engine::Ref<Sector>> m_NeighborSectors; // sectors that it connects
	bool m_DrawGizmo = true;

	int m_IsOpened = 0;
	// While the group's counter is at its minimum, the group subtracts one opening from m_IsOpened.
	int m_IsOpenedGroup = 1;
	int m_IsOpenedGroupMin = 0;
	engine::Ref<engine::OcclusionPortal> m_OcclusionPortal;
	int m_PortalExitTaskID = 0;
	SectorState m_PortalState = SectorState::Closed;
};

class Portal_Wrapper final : public Portal
{
public:
	static void Describe(engine::TypeDescription& outType);

private:
	engine::Color m_Color{0.0f, 1.0f, 1.0f, 0.2f};
};
