#pragma once

#include "engine/core/Component.h"
#include "engine/net/NetCommand.h"
#include "engine/net/NetEntity.h"

namespace engine
{

// Network behaviour of an entity: a component beside its NetEntity. It also receives the events about that entity whose
// listener interfaces it implements.
class NetBehaviour : public Component
{
public:
	// The state exists, but received values have not been applied yet.
	virtual void Initialized() {}
	// From now on the ID, token, roles and received values can be read.
	virtual void Attached() {}
	// Last chance to read the state, the token and the roles.
	virtual void Detached() {}
	// Called in each simulation step on the owner: write the state here.
	virtual void SimulateOwner() {}
	// Called in each simulation step on the controller: queue an input here.
	virtual void SimulateController() {}
	virtual void ControlGained() {}
	virtual void ControlLost() {}
	// On the owner: no command has arrived for this step.
	virtual void MissingCommand() {}
	// On the owner, once for each command: fill in the result. On the controller, with inIsReset, several times a
	// second for the latest command whose result has come back (server reconciliation).
	virtual void ExecuteCommand(NetCommand& /*inCommand*/, bool /*inIsReset*/) {}

	// The NetEntity of the same object. Throws a NetError if there is none.
	NetEntity& Entity() const;

private:
	mutable Ref<NetEntity> m_Entity;
};

// NetBehaviour with typed access to the state, by the interface that the state implements.
template <class StateInterface>
class NetBehaviourOf : public NetBehaviour
{
public:
	// Returns nullptr while the entity is detached, or if its state does not implement the interface.
	StateInterface* State() const
	{
		// Called many times a step. The cast has the same result for all states of a type.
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
