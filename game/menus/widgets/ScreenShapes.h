#pragma once

#include "engine/core/Component.h"
#include "game/settings/options/VideoQualities.h"

#include <vector>

namespace engine
{
class CanvasScaler;
class Image;
class Light;
} // namespace engine

// Small components that fit a screen to the display's shape when they are created, and others that keep a menu scene
// alive.

// Beside the scaler of a menu's canvas: more room to the sides on wide phones.
class MMCanvasScalerTool final : public engine::Component
{
public:
	void HandleCreated() override;
};

// The same for a HUD, which then keeps its width rather than its height.
class CanvasScalerHUD final : public engine::Component
{
public:
	void HandleCreated() override;
};

// Keeps its rectangle clear of a notch.
class ResolutionAdapter final : public engine::Component
{
public:
	void HandleCreated() override;

	static void Describe(engine::TypeDescription& outType);

private:
	engine::Ref<engine::CanvasScaler> Canvas; // may be missing
};

// Keeps a HUD clear of a notch and of the bar below.
class CanvasMargingHUD final : public engine::Component
{
public:
	void HandleCreated() override;
};

// Turns for ever, once in three seconds.
class AutoRotate final : public engine::Component
{
public:
	void HandleStarted() override;
};

// How many lamps light every pixel while its scene is loaded.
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

// Only three of the menu's lamps are lit, whatever the quality.
class MenuLightSwitcher final : public engine::Component
{
public:
	void HandleCreated() override;
	void HandleDestroyed() override;

	static void Describe(engine::TypeDescription& outType);

private:
	void HandleQualityChanged(Settings::BasicVideoQuality) { StartTask(UpdateLights()); }
	engine::Task UpdateLights();

	std::vector<engine::Ref<engine::Light>> m_Lights;
};

class ButtonImageUtilities
{
public:
	// Faint, or not there when the button cannot be used.
	static void SetButtonImageAlpha(engine::Image& outImage, bool inCanUse);
};
