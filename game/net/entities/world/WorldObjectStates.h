#pragma once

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

// The things of a level on the network. The server owns them and writes what they are like in each step; on clients
// what comes in goes through the setters of the same things, which show it.

// Beside a Drill.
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

// Beside a Van.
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

// Beside whatever else holds bags.
class NetContentState final : public engine::NetBehaviourOf<IB_ContentState>
{
public:
	void Attached() override;
	void SimulateOwner() override;

private:
	void HandleContentChanged();

	engine::Ref<IContentState> m_Content;
};

// On or above a MovingDoor.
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

// Above any number of panes, which travel together.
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
	bool m_HasChanged = false;
	double m_AttachTime = 0.0;
};

// Nobody fills its state.
class NetScoreState final : public engine::NetBehaviourOf<IB_ScoreState>
{
};
