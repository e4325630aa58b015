#pragma once

#include "engine/core/Component.h"

namespace engine
{
class Toggle;
}

// Two toggles by which the player chooses between casual and ranked matches.
class CasualToggleManager final : public engine::Component
{
public:
	void HandleEnabled() override;

	static void Describe(engine::TypeDescription& outType);

private:
	void ChooseCasual(bool inIsOn);
	void ChooseRanked(bool inIsOn);

	engine::Ref<engine::Toggle> m_CasualToggle;
	engine::Ref<engine::Toggle> m_RankedToggle;
};
