#pragma once

#include "engine/net/ProtocolToken.h"
#include "game/net/schema/EventListeners.h"

#include <memory>
#include <typeindex>
#include <vector>

// Registers the protocol token classes with the network layer at every start. The layer creates this listener itself.
class TokenRegister final : public GlobalEventListener
{
public:
	struct TokenClass
	{
		std::type_index Class;
		std::shared_ptr<engine::ProtocolToken> (*Make)();
	};
	// The index is the class's ID on the wire, so only append.
	static const std::vector<TokenClass>& Classes();

	void StartBegin() override;
};
