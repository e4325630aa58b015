/*
 * Adapts canvases and HUD rectangles to very wide or notched displays, and sets up rotation and
 * lighting in menu scenes. The shape components run once, at creation, and take their decisions
 * and most measurements from ScreenResolutionUtils. ForcePixelLights and MenuLightSwitcher write
 * the same global pixel light count in RenderQuality, so the later write wins.
 */
#include "game/menus/widgets/ScreenShapes.h"

#include "engine/core/Fields.h"
#include "engine/render/Light.h"
#include "engine/render/RenderQuality.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/UiRect.h"
#include "game/core/scene/ScreenResolutionUtils.h"
#include "game/settings/options/VideoSettings.h"

using Settings::VideoSettings;

namespace
{

const engine::Registration<MMCanvasScalerTool> MM_CANVAS_SCALER_TOOL("MMCanvasScalerTool");
const engine::Registration<CanvasScalerHUD> CANVAS_SCALER_HUD("CanvasScalerHUD");
const engine::Registration<ResolutionAdapter> RESOLUTION_ADAPTER("ResolutionAdapter");
const engine::Registration<CanvasMargingHUD> CANVAS_MARGING_HUD("CanvasMargingHUD");
const engine::Registration<AutoRotate> AUTO_ROTATE("AutoRotate");
const engine::Registration<ForcePixelLights> FORCE_PIXEL_LIGHTS("ForcePixelLights");
const engine::Registration<MenuLightSwitcher> MENU_LIGHT_SWITCHER("MenuLightSwitcher");

constexpr float WIDE_REFERENCE = 2436.0f;
constexpr float NOTCHED_REFERENCE = 2644.0f;
// Serves both as the pixel light count and as the index limit in UpdateLights, so that the
// renderer's budget matches the number of enabled lights.
constexpr std::size_t ENABLED_LIGHTS = 3;

// Replaces the width and keeps the reference height. A null scaler is ignored, so callers can pass
// a missing component or an unassigned Canvas.
void SetReferenceWidth(engine::CanvasScaler* outScaler, float inWidth)
{
	if (outScaler != nullptr)
	{
		outScaler->SetReferenceSize({inWidth, outScaler->ReferenceSize().Y});
	}
}

} // namespace

// --- Display shapes ---

void MMCanvasScalerTool::HandleCreated()
{
	if (ScreenResolutionUtils::IsSuperWide())
	{
		SetReferenceWidth(GetComponent<engine::CanvasScaler>(), WIDE_REFERENCE);
	}
}

void CanvasScalerHUD::HandleCreated()
{
	auto* scaler = GetComponent<engine::CanvasScaler>();
	if (ScreenResolutionUtils::IsSuperWide() && scaler != nullptr)
	{
		ScreenResolutionUtils::SetCanvasScaleToWide(*scaler);
	}
}

void ResolutionAdapter::Describe(engine::TypeDescription& outType)
{
	outType.Field("Canvas", &ResolutionAdapter::Canvas);
}

void ResolutionAdapter::HandleCreated()
{
	if (!ScreenResolutionUtils::IsiPhoneX())
	{
		SetReferenceWidth(Canvas.Get(), ScreenResolutionUtils::GetReferenceWidth());
		return;
	}
	engine::UiRect& area = engine::UiRect::Get(Holder());
	// With anchors stretched over the parent and a centred pivot, this takes 150 units off each
	// side and 35 off the bottom: the upward shift of 17.5 is half of 35, so the upper edge stays
	// in place.
	area.SetSizeDelta({-300.0f, -35.0f});
	area.SetAnchoredPosition({0.0f, 17.5f});
	SetReferenceWidth(Canvas.Get(), NOTCHED_REFERENCE);
}

void CanvasMargingHUD::HandleCreated()
{
	if (ScreenResolutionUtils::IsiPhoneX())
	{
		engine::UiRect& area = engine::UiRect::Get(Holder());
		// Offsets are measured from the anchors to the corners, so the right margin has to be
		// negative. The upper offset is kept.
		area.SetOffsetMax({-ScreenResolutionUtils::SideMargin, area.OffsetMax().Y});
		area.SetOffsetMin({ScreenResolutionUtils::SideMargin, ScreenResolutionUtils::BottomMargin});
	}
}

// --- Menu scenes ---

void AutoRotate::HandleStarted()
{
	// A full turn ends at the angle where it began, so the restart can't be seen. Linear easing
	// keeps the speed constant across it.
	engine::Tween::TurnBy(Holder(), {0.0f, 0.0f, -360.0f}, 3.0)
	    .SetEase(engine::Ease::Linear)
	    .SetLoops(-1, engine::TweenLoop::Restart);
}

void ForcePixelLights::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_OverridePixelLightCount", &ForcePixelLights::m_OverridePixelLightCount);
}

void ForcePixelLights::HandleCreated()
{
	// Must be read before the override below, as HandleDestroyed puts this value back.
	m_OldPixelLights = engine::RenderQuality::Current().PixelLights;
	engine::RenderQuality::Current().PixelLights = m_OverridePixelLightCount;
}

void ForcePixelLights::HandleDestroyed()
{
	engine::RenderQuality::Current().PixelLights = m_OldPixelLights;
}

void MenuLightSwitcher::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_Lights", &MenuLightSwitcher::m_Lights);
}

void MenuLightSwitcher::HandleCreated()
{
	VideoSettings::m_Graphics.OnValueChanged.Add(this, &MenuLightSwitcher::HandleQualityChanged);
	// The event only reports later changes, so the first update is started here.
	StartTask(UpdateLights());
}

engine::Task MenuLightSwitcher::UpdateLights()
{
	// After a frame's wait, the count below replaces whatever was written to it during the frame
	// of the quality change.
	co_await engine::NextFrame();
	engine::RenderQuality::Current().PixelLights = static_cast<int>(ENABLED_LIGHTS);
	for (std::size_t i = 0; i < m_Lights.size(); ++i)
	{
		// Of five lights, 0 to 2 are switched on, and 3 and 4 off. With three or fewer, all are
		// on.
		m_Lights[i]->SetEnabled(i < ENABLED_LIGHTS);
	}
}
