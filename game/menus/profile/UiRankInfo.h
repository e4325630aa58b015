#pragma once

#include "engine/core/Component.h"

class UiToggleGroup;

// The screen that explains the ranks, with a page each for ranked and for casual matches.
class UiRankInfo final : public engine::Component
{
public:
	void OpenRankInfo() { TabSelected(0); }
	void TabSelected(int inTab);

	void HandleEnabled() override;

	static void Describe(engine::TypeDescription& outType);

private:
	engine::Ref<UiToggleGroup> ToggleGroup;
	engine::Ref<engine::SceneObject> CompetitiveScreen;
	engine::Ref<engine::SceneObject> CasualScreen;
};
