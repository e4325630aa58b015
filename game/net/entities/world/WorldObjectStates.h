#pragma once

#include "engine/core/Subscriptions.h"
#include "engine/core/Trackable.h"
#include "engine/net/NetBehaviour.h"
#include "game/defs/match/GlassState.h"
#include "game/net/schema/SchemaNames.h"

#include <vector>

class Drill;
class GlassStatus;
class IContentState;
class MovingDoor;
class Van;

// Replication of the interactive objects in a level. The server owns them and writes their state in each step; clients
// apply it through the setters of the same objects, which also show it.

// Replicates the drill on the same object.
class NetDrillObject final : public engine::NetBehaviourOf<IB_SceneObject>
{
public:
	void Attached() override;
	void SimulateOwner() override;

private:
	void HandleStateChanged();
	void HandleTimerChanged();

	engine::Ref<Drill> m_Drill;
};

// Replicates the van on the same object.
class NetVanState final : public engine::NetBehaviourOf<IB_VanState>
{
public:
	void Attached() override;
	void SimulateOwner() override;

private:
	void HandleContentChanged();
	void HandleStateChanged();

	engine::Ref<Van> m_Van;
};

// Replicates the number of bags in the container on the same object, if that is no van.
class NetContentState final : public engine::NetBehaviourOf<IB_ContentState>
{
public:
	void Attached() override;
	void SimulateOwner() override;

private:
	void HandleContentChanged();

	engine::Ref<IContentState> m_Content;
};

// Replicates a door on the same object or below it.
class MovingDoorState final : public engine::NetBehaviourOf<IB_MovingDoorState>
{
public:
	void Attached() override;
	void SimulateOwner() override;

private:
	void HandleRequestedStateChanged();
	void HandleIsEnabledChanged();

	engine::Ref<MovingDoor> m_Door;
};

// Replicates all window panes on the same object and below it.
class NetGlassState final : public engine::NetBehaviourOf<IB_GlassState>
{
public:
	void Attached() override;
	void Detached() override;
	void SimulateOwner() override;

private:
	void HandlePaneChanged(GlassState) { m_HasChanged = true; }
	void HandleStateChanged();

	std::vector<engine::Ref<GlassStatus>> m_Panes;
	engine::Subscriptions m_PaneSubscriptions;
	bool m_HasChanged = false;
	double m_AttachTime = 0.0;
};
