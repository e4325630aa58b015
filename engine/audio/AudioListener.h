#pragma once

#include "engine/core/Component.h"

namespace engine
{

// Hears the scene from its object's place. One listens at a time: the one switched on last.
class AudioListener final : public Component
{
public:
	// None when no listener is switched on.
	static AudioListener* Current();

	void HandleEnabled() override;
	void HandleDisabled() override;
};

} // namespace engine
