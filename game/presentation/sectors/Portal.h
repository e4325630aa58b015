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

// Whether the viewer is inside a sector or a portal. He has left it a frame after he stepped out, so that two volumes
// side by side never both lack him.
enum class SectorState
{
	Closed = 0,
	Closing = 1,
	Opened = 2
};

class PortalBase : public engine::Component
{
public:
	virtual void Open() = 0;
	virtual void Close() = 0;
	virtual bool InOpened() const = 0;
	// By sectors that want it shut while the viewer is in none of them.
	virtual void GroupOpen() = 0;
	virtual void GroupClose() = 0;
};

// An opening through which one sector of a level sees another. Several may hold it open at once, and every opening
// needs its closing. Its volume is the object's box.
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
	std::vector<engine::Ref<Sector>> m_NeighborSectors; // what it joins
	bool m_DrawGizmo = true;

	int m_IsOpened = 0;
	// While the group's counter is at the least that it has settled at, the group takes one opening away.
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

// Several that open and close together. Nobody can ask it whether it is open, nor group it again.
class PortalGroup : public PortalBase
{
public:
	void Open() override;
	void Close() override;
	bool InOpened() const override;
	void GroupOpen() override;
	void GroupClose() override;

	static void Describe(engine::TypeDescription& outType);

private:
	std::vector<engine::Ref<Portal>> m_Portals;
};

class PortalGroup_Wrapper final : public PortalGroup
{
public:
	static void Describe(engine::TypeDescription& outType);

private:
	bool m_DrawGizmo = true;
};
