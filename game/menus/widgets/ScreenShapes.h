#pragma once

#include "engine/core/Component.h"
#include "game/settings/options/VideoQualities.h"

#include <vector>

namespace engine
{
class CanvasScaler;
class Light;
} // namespace engine

// Small components that adapt a screen to the display's shape when they are created, and others that animate and light
// menu scenes.

// For the scaler of a menu's canvas: adds space at the sides on very wide displays.
class MMCanvasScalerTool final : public engine::Component
{
public:
	void HandleCreated() override;
};

// For the scaler of a HUD's canvas: adds space at the sides on very wide displays. The canvas then keeps its width
// rather than its height.
class CanvasScalerHUD final : public engine::Component
{
public:
	void HandleCreated() override;
};

// Keeps its rectangle clear of a display notch.
class ResolutionAdapter final : public engine::Component
{
public:
	void HandleCreated() override;

	static void Describe(engine::TypeDescription& outType);

private:
	engine::Ref<engine::CanvasScaler> Canvas; // may be missing
};

// Keeps a HUD clear of a display notch and of the system bar at the bottom.
class CanvasMargingHUD final : public engine::Component
{
public:
	void HandleCreated() override;
};

// Rotates forever, once in three seconds.
class AutoRotate final : public engine::Component
{
public:
	void HandleStarted() override;
};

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
