#pragma once

#include "engine/core/Component.h"
#include "game/settings/options/VideoQualities.h"

#include <vector>

namespace engine
{
class Light;
}

// Overrides the number of per-pixel lights while its scene is loaded.
class ForcePixelLights final : public engine::Component
{
public:
	void HandleCreated() override;
	void HandleDestroyed() override;

	static void Describe(engine::TypeDescription& outType);

private:
	int m_OverridePixelLightCount = 3;
	int m_OldPixelLights = 0;
};

// Enables only the first three of the menu's lights, at any quality setting.
class MenuLightSwitcher final : public engine::Component
{
public:
	void HandleCreated() override;

	static void Describe(engine::TypeDescription& outType);

private:
	void HandleQualityChanged(Settings::BasicVideoQuality) { StartTask(UpdateLights()); }
	engine::Task UpdateLights();

	std::vector<engine::Ref<engine::Light>> m_Lights;
};
