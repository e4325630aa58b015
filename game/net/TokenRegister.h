#pragma once

#include "engine/net/ProtocolToken.h"
#include "game/net/schema/EventListeners.h"

#include <memory>
#include <typeindex>
#include <vector>

// Tells the network layer the token classes, at every start. The layer itself creates this listener.
class TokenRegister final : public GlobalEventListener
{
public:
	struct TokenClass
	{
		std::type_index Class;
		std::shared_ptr<engine::ProtocolToken> (*Make)();
	};
	// The order gives the numbers by which both ends name the classes: nothing may be put between them.
	static const std::vector<TokenClass>& Classes();

	void StartBegin() override;
};
