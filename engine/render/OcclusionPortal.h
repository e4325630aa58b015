#pragma once

#include "engine/core/Component.h"

#include <vector>

namespace engine
{

// Occlusion culling for doors: while closed, cameras skip everything that is entirely hidden behind the object's unit
// box.
class OcclusionPortal final : public Component
{
public:
	bool IsOpen = false;

	void HandleEnabled() override;
	void HandleDisabled() override;

	// All enabled portals, unsorted.
	static const std::vector<OcclusionPortal*>& All();

	static void Describe(TypeDescription& outType);
};

} // namespace engine
