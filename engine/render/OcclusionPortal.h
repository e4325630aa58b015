#pragma once

#include "engine/core/Component.h"

#include <vector>

namespace engine
{

// A doorway that may be shut. While it is, cameras draw nothing that stands wholly behind the object's unit box.
class OcclusionPortal final : public Component
{
public:
	bool IsOpen = false;

	void HandleEnabled() override;
	void HandleDisabled() override;

	// All that are switched on, in no order.
	static const std::vector<OcclusionPortal*>& All();

	static void Describe(TypeDescription& outType);
};

} // namespace engine
