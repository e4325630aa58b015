#pragma once

#include "engine/net/NetType.h"

#include <typeindex>
#include <vector>

// Callbacks that the network layer runs when it starts and when it ends.
class NetSessionInternal_User
{
public:
	// In the order of their registration.
	static std::vector<const engine::NetType*> RegisteredTypes();

	// Registers the types of the message tables, except for the input and the result of the move command, which are
	// nested in it.
	static void EnvironmentSetup();
	static void EnvironmentReset() {}
};

// The type key of each state, by its interface; sorted by the IDs of the states.
struct StateSerializerTypeIds
{
	std::type_index Interface;
	engine::TypeKey Key;

	static const std::vector<StateSerializerTypeIds>& All();
	template <class StateInterface>
	static const engine::TypeKey& Of()
	{
		return StateInterface::Meta().Key();
	}
};
