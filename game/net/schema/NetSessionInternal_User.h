#pragma once

#include "engine/net/NetType.h"

#include <typeindex>
#include <vector>

// What the network layer runs when it starts and when it ends.
class NetSessionInternal_User
{
public:
	// In the order of their registration.
	static std::vector<const engine::NetType*> RegisteredTypes();

	// Registers every type of the message tables.
	static void EnvironmentSetup();
	static void EnvironmentReset() {}
};

// The key of each state, by the interface that code knows it by; in the order of the state's numbers.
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
