#pragma once

#include "engine/core/Component.h"

namespace engine
{

// The listener for 3D sound, at its object's pose. Of several, the one enabled last is active.
class AudioListener final : public Component
{
public:
	// Returns nullptr if no listener is enabled.
	static AudioListener* Current();

	void HandleEnabled() override;
	void HandleDisabled() override;
};

} // namespace engine
