#pragma once

#include "engine/core/Component.h"

namespace engine
{
class CanvasScaler;
}

// Small components that adapt a screen or a model to the display's shape at the start.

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

// Scales a model down on displays wider than 16:9.
class ModelScaleAdapter final : public engine::Component
{
public:
	void HandleStarted() override;
};
