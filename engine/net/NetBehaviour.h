#pragma once

#include "engine/core/Component.h"
#include "engine/net/NetCommand.h"
#include "engine/net/NetEntity.h"

namespace engine
{

// What an entity does: a component beside its NetEntity. It also hears the events about that entity, when it implements
// their listener interfaces.
class NetBehaviour : public Component
{
public:
	// The state is there, nothing else yet.
	virtual void Initialized() {}
	// The entity is there for the network: id, token, roles and received values can be read.
	virtual void Attached() {}
	// State, token and roles can be read for the last time.
	virtual void Detached() {}
	// Each simulation step, on the peer that owns it: write the state here.
	virtual void SimulateOwner() {}
	// Each simulation step, on the peer that controls it: queue an input here.
	virtual void SimulateController() {}
	virtual void ControlGained() {}
	virtual void ControlLost() {}
	// On the owner: the step came, and nothing from the controller.
	virtual void MissingCommand() {}
	// On the owner, once for each command: fill the result. On the controller, with the flag, several times a second
	// for the latest command whose result is back.
	virtual void ExecuteCommand(NetCommand& /*inCommand*/, bool /*inIsReset*/) {}

	// Of the object that it stands on.
	NetEntity& Entity() const;

private:
	mutable Ref<NetEntity> m_Entity;
};

// The same with the state at hand, by the interface that the game knows it by.
template <class StateInterface>
class NetBehaviourOf : public NetBehaviour
{
public:
	// None while the entity is detached, or when it has another state.
	StateInterface* State() const
	{
		// Asked many times a step, and the answer is the same for all states of a type.
		NetState* state = Entity().State();
		if (state == nullptr || (&state->Type() != m_Fitting && dynamic_cast<StateInterface*>(state) == nullptr))
		{
			return nullptr;
		}
		m_Fitting = &state->Type();
		return static_cast<StateInterface*>(state);
	}

private:
	mutable const NetType* m_Fitting = nullptr;
};

} // namespace engine
