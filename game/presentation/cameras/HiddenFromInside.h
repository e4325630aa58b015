#pragma once

#include "engine/core/Component.h"

#include <vector>

namespace engine
{
class Renderer;
}

// On a figure that others may walk through: while the eye stands in it nothing of it is drawn, for its inside is no
// sight.
class HiddenFromInside final : public engine::Component
{
public:
	void HandleLateUpdate() override;
	void HandleDisabled() override { SetHidden(false); }

private:
	bool IsEyeInside() const;
	void SetHidden(bool inIsHidden);

	std::vector<engine::Ref<engine::Renderer>> m_Hidden;
	bool m_IsHidden = false;
};
